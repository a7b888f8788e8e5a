import { Fragment, type SyntheticEvent, useEffect } from 'react';
import { create } from 'zustand';
import { EVERY_PRESS, type Press, type useAction } from '#core/asking/useAction.ts';
import { changedFields } from '#core/records/changedFields.ts';
import { newWriting, type Writing } from '#core/requests/makeOnce.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { Button } from '#ui/controls/Button.tsx';

/** What stands in the field, with what is chosen beside it. */
type Words = { readonly text: string };

type State<Fields> = {
  readonly fields: Fields;
  /** That of words that came back. */
  readonly written: Writing | null;
  /** What is on its way. */
  readonly sending: readonly Writing[];
  /** What failed while something new stood in the field. */
  readonly unsent: readonly { readonly text: string; readonly written: Writing }[];
};

const useFields = create<Readonly<Record<string, State<Words>>>>()(() => ({}));

type Sending<Fields> = {
  /** Of `useAction`. */
  readonly run: ReturnType<typeof useAction>['run'];
  press(sent: Fields): Omit<Press, 'changed'>;
  /** Words that have failed come again with the same writing: see `makeOnce`. */
  send(sent: Fields, written: Writing): Promise<unknown>;
  isEmpty?(fields: Fields): boolean;
  /** What stands there next, unless everything begins anew. */
  next?(sent: Fields): Fields;
  /** Words that took time outlive their view. */
  readonly isKept?: boolean;
};

/**
 * A field whose words leave it at Enter: people do not wait for the answer, but write on, and send that, too. What fails
 * comes back. If something new stands there by then, it is quoted below. `key` tells the field from all others.
 */
export function useSendField<Fields extends Words>(key: string, start: Fields, sending: Sending<Fields>) {
  const { run, press, send, next = () => start, isKept = false } = sending;
  const { isEmpty = ({ text }: Fields) => isBlank(text) } = sending;
  // Each field has a key of its own, so what is there has its fields.
  const stateOf = (all: Readonly<Record<string, State<Words>>>) => all[key] as State<Fields> | undefined;
  const begun: State<Fields> = { fields: start, written: null, sending: [], unsent: [] };
  const now = () => stateOf(useFields.getState()) ?? begun;
  const change = (changed: Partial<State<Fields>>) => useFields.setState({ [key]: { ...now(), ...changed } });
  const { fields, sending: underWay, unsent } = useFields(stateOf) ?? begun;

  useEffect(() => {
    if (isKept) return;
    return () => useFields.setState(({ [key]: _, ...others }) => others, true);
  }, [key, isKept]);

  return {
    fields,
    isEmpty: isEmpty(fields),
    /** All that was written is on its way. */
    isSending: isEmpty(fields) && underWay.length > 0,
    /** Gives all that was not sent, to somebody who goes on with it elsewhere. */
    take(): string {
      const { fields: left, unsent: others } = now();
      change({ fields: next(left), written: null, unsent: [] });
      return [...others, left]
        .map(({ text }) => text)
        .filter(text => !isBlank(text))
        .join('\n');
    },
    edit: (edits: Partial<Fields>) => change({ fields: { ...now().fields, ...edits }, written: null }),
    /** For `hint`. */
    quote: unsent.length > 0 && (
      <>
        Not sent:
        {unsent.map(({ text }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same words may have failed twice
          <Fragment key={index}>
            {' '}
            <q className="text">{text}</q>
          </Fragment>
        ))}{' '}
        <Button size="small" kind="quiet" onClick={() => change({ unsent: [] })}>
          Give up
        </Button>
      </>
    ),
    /** Gives whether the view may close: all that was written there has been sent. */
    async submit(event?: SyntheticEvent): Promise<boolean> {
      event?.preventDefault();
      const { fields: sent, ...before } = now();
      if (isEmpty(sent)) return false;
      const again = before.unsent.find(({ text }) => text === sent.text);
      const written = before.written ?? again?.written ?? newWriting();
      const rest = next(sent);
      change({
        fields: rest,
        written: null,
        sending: [...before.sending, written],
        unsent: before.unsent.filter(one => one !== again),
      });
      const comeBack = () => {
        const { fields: newer, unsent: others } = now();
        if (isBlank(newer.text))
          change({ fields: { ...sent, ...changedFields(newer, rest), text: sent.text }, written });
        else if (sent.text) change({ unsent: [...others, { text: sent.text, written }] });
      };
      const trySending = async () => {
        try {
          return await send(sent, written);
        } catch (failure) {
          comeBack();
          throw failure;
        } finally {
          change({ sending: now().sending.filter(one => one !== written) });
        }
      };
      const isSent = await run({ ...press(sent), changed: EVERY_PRESS }, trySending);
      const left = now();
      return isSent && isEmpty(left.fields) && left.sending.length + left.unsent.length === 0;
    },
  };
}
