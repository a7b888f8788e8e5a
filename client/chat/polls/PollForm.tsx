/*
 * Draws the dialog shared by creating and editing a poll. The caller owns the draft and passes it
 * in, so each keystroke goes out through `edit` and comes back as new fields. Submitting hands the
 * trimmed question and the options as typed to `onSubmit`, and the dialog closes only if that
 * succeeds. Adding and removing options also moves the focus, which requires the new list to be in
 * the page first.
 */
import { ChartBar, Plus, X } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useAction } from '#core/actions/useAction.ts';
import { createId } from '#core/records/createId.ts';
import type { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import {
  getWrittenOptions,
  MAX_OPTION_LENGTH,
  MAX_POLL_OPTIONS,
  MAX_QUESTION_LENGTH,
  type OptionField,
} from './pollRules.ts';
import styles from './polls.module.css';

/**
 * Fewer written options than this block submitting, and at this many fields the remove buttons
 * disappear.
 */
const MIN_OPTIONS = 2;

export type PollDraft = {
  readonly question: string;
  readonly options: readonly OptionField[];
  readonly allowAdd: boolean;
};

/**
 * The key identifies the field in the list, even when others are removed. The null `id` marks an
 * option that isn't in a saved poll yet, unlike the fields made from existing options.
 */
export const createOptionField = (key: string): OptionField => ({ key, id: null, text: '' });

type PollFormProps = {
  readonly title: string;
  readonly subtitle: string;
  /** Label of the main button. */
  readonly submit: string;
  /**
   * Only these two members are needed, so a caller can keep further fields in its draft, such as
   * the poll length.
   */
  readonly draft: Pick<ReturnType<typeof useEdit<PollDraft>>, 'fields' | 'edit'>;
  /** Shown below the options. */
  readonly children?: ReactNode;
  /** Receives the question without spaces around it. The form then closes. If this rejects, it stays open with its text. */
  onSubmit(poll: PollDraft): Promise<unknown> | undefined;
  onClose(): void;
};

export function PollForm({ title, subtitle, submit, draft, ...props }: PollFormProps) {
  const { children, onSubmit, onClose } = props;
  const { fields, edit } = draft;
  const { question, options, allowAdd } = fields;
  const { busy, outcome, run } = useAction();
  const list = useRef<HTMLOListElement>(null);
  const canAdd = options.length < MAX_POLL_OPTIONS;
  // Counts written options and not fields: three fields with one left empty are enough, two fields
  // with one left empty are not.
  const isComplete = question.trim() !== '' && getWrittenOptions(options).length >= MIN_OPTIONS;

  const submitPoll = async () => {
    // The async wrapper turns an `undefined` result or a synchronous throw into a promise, so
    // `run` handles every case alike.
    const send = async () => onSubmit({ question: question.trim(), options, allowAdd });
    if (await run({ errorText: 'Could not save the poll.' }, send)) onClose();
  };

  // The index matches the option's only because each list item holds exactly one input. An index
  // without an input does nothing.
  const focusOption = (index: number) => list.current?.querySelectorAll('input')[index]?.focus();
  const change = (next: readonly OptionField[], focused: number) => {
    // Renders at once. Without this, the input of an added option wouldn't exist yet when it
    // should get the focus.
    flushSync(() => edit({ options: next }));
    focusOption(focused);
  };
  // The old length is the index of the new field: with three options, the added one is at index 3.
  const add = () => change([...options, createOptionField(createId())], options.length);
  // Focuses the option before the removed one, because the pressed button disappears. Removing
  // index 2 focuses index 1, and removing index 0 focuses the new first option.
  const remove = (index: number) =>
    change(
      options.filter((_, other) => other !== index),
      Math.max(0, index - 1),
    );
  /** Enter moves to the next option, or adds one. */
  const onKeyDown = (event: KeyboardEvent, { text }: OptionField, index: number) => {
    // Enter that confirms a word in an input method must not leave the field.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    // On the last option, Enter adds a field only if this one has text, the limit isn't reached
    // and nothing is being saved.
    if (index < options.length - 1) focusOption(index + 1);
    else if (text.trim() && canAdd && !busy) add();
  };
  return (
    <Dialog
      title={
        <span className={styles.title}>
          <ChartBar /> {title}
        </span>
      }
      end={
        <IconButton label="Close" disabled={busy} onClick={onClose}>
          <X />
        </IconButton>
      }
      busy={busy}
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" disabled={busy} onClick={onClose}>
            Cancel
          </Button>
          <Button kind="primary" disabled={!isComplete} busy={busy && submit} onClick={submitPoll}>
            {submit}
          </Button>
        </>
      }
    >
      <p>{subtitle}</p>
      <Field
        label="Question"
        placeholder="e.g. What should we watch this weekend?"
        maxLength={MAX_QUESTION_LENGTH}
        readOnly={busy}
        value={question}
        onChange={({ currentTarget }) => edit({ question: currentTarget.value })}
      />
      <fieldset className={styles.options}>
        <legend className="label">Options</legend>
        <ol ref={list}>
          {options.map((option, index) => (
            <li key={option.key}>
              <Field
                aria-label={`Option ${index + 1}`}
                placeholder={`Option ${index + 1}`}
                maxLength={MAX_OPTION_LENGTH}
                readOnly={busy}
                value={option.text}
                onChange={({ currentTarget: { value: text } }) =>
                  edit({ options: options.map(one => (one === option ? { ...one, text } : one)) })
                }
                onKeyDown={event => onKeyDown(event, option, index)}
                end={
                  options.length > MIN_OPTIONS && (
                    <IconButton label="Remove option" disabled={busy} onClick={() => remove(index)}>
                      <X className="icon-small" />
                    </IconButton>
                  )
                }
              />
            </li>
          ))}
        </ol>
        {canAdd && (
          <Button size="small" disabled={busy} onClick={add}>
            <Plus className="icon-small" /> Add option
          </Button>
        )}
      </fieldset>
      {children}
      <CheckBox
        label="Allow anyone to add options"
        checked={allowAdd}
        disabled={busy}
        onChange={allowed => edit({ allowAdd: allowed })}
      />
      {outcome && <OutcomeLine {...outcome} />}
    </Dialog>
  );
}
