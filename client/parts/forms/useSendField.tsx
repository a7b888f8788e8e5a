import { Fragment, type SyntheticEvent, useEffect } from 'react';
import { create } from 'zustand';
import { type ActionInfo, ALWAYS_RUN, type useAction } from '#core/actions/useAction.ts';
import { getChangedFields } from '#core/records/changedFields.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { Button } from '#ui/controls/Button.tsx';

/** The field's text, and anything chosen beside it. */
type HasText = { readonly text: string };

type State<Fields> = {
  readonly fields: Fields;
  /** Number of texts that are being sent. */
  readonly sending: number;
  /** Texts that failed while the field contained something new. */
  readonly unsent: readonly string[];
};

const useFields = create<Readonly<Record<string, State<HasText>>>>()(() => ({}));

type Sending<Fields> = {
  /** From `useAction`. */
  readonly run: ReturnType<typeof useAction>['run'];
  press(sent: Fields): Omit<ActionInfo, 'changed'>;
  send(sent: Fields): Promise<unknown>;
  isEmpty?(fields: Fields): boolean;
  /** The field's values after sending. Defaults to `start`. */
  next?(sent: Fields): Fields;
  /** True to keep the text when the view closes. */
  readonly isKept?: boolean;
};

/**
 * A field that is emptied on Enter, so that the user can type and send the next text without waiting. A failed text returns
 * to the field, or is shown below it if the field contains something new. `key` identifies the field.
 */
export function useSendField<Fields extends HasText>(key: string, start: Fields, sending: Sending<Fields>) {
  const { run, press, send, next = () => start, isKept = false } = sending;
  const { isEmpty = ({ text }: Fields) => isBlank(text) } = sending;
  // This cast is safe because each key belongs to one field, whose state has this type.
  const getState = (all: Readonly<Record<string, State<HasText>>>) => all[key] as State<Fields> | undefined;
  const initial: State<Fields> = { fields: start, sending: 0, unsent: [] };
  const now = () => getState(useFields.getState()) ?? initial;
  const change = (changed: Partial<State<Fields>>) => useFields.setState({ [key]: { ...now(), ...changed } });
  const { fields, sending: underWay, unsent } = useFields(getState) ?? initial;

  useEffect(() => {
    if (isKept) return;
    return () => useFields.setState(({ [key]: _, ...others }) => others, true);
  }, [key, isKept]);

  return {
    fields,
    isEmpty: isEmpty(fields),
    /** True while a text is being sent and the user hasn't typed another one. */
    isSending: isEmpty(fields) && underWay > 0,
    /** Empties the field and returns all unsent text, for a user who continues somewhere else. */
    take(): string {
      const { fields: left, unsent: others } = now();
      change({ fields: next(left), unsent: [] });
      return [...others, left.text].filter(text => !isBlank(text)).join('\n');
    },
    edit: (edits: Partial<Fields>) => change({ fields: { ...now().fields, ...edits } }),
    /** The texts that could not be sent, for the field's `hint`. */
    quote: unsent.length > 0 && (
      <>
        Not sent:
        {unsent.map((text, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same text may have failed twice
          <Fragment key={index}>
            {' '}
            <q className="text">{text}</q>
          </Fragment>
        ))}{' '}
        <Button size="small" kind="quiet" onClick={() => change({ unsent: [] })}>
          Discard
        </Button>
      </>
    ),
    /** Resolves to true if the view may close, because every text has been sent. */
    async submit(event?: SyntheticEvent): Promise<boolean> {
      event?.preventDefault();
      const { fields: sent, ...before } = now();
      if (isEmpty(sent)) return false;
      const rest = next(sent);
      change({
        fields: rest,
        sending: before.sending + 1,
        unsent: before.unsent.filter(text => text !== sent.text),
      });
      const returnText = () => {
        const { fields: newer, unsent: others } = now();
        if (isBlank(newer.text))
          change({ fields: { ...sent, ...getChangedFields(newer, rest), text: sent.text } });
        else if (sent.text) change({ unsent: [...others, sent.text] });
      };
      const sendText = async () => {
        try {
          return await send(sent);
        } catch (failure) {
          returnText();
          throw failure;
        } finally {
          change({ sending: now().sending - 1 });
        }
      };
      const isSent = await run({ ...press(sent), changed: ALWAYS_RUN }, sendText);
      const left = now();
      return isSent && isEmpty(left.fields) && left.sending + left.unsent.length === 0;
    },
  };
}
