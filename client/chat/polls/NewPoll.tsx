/*
 * Collects a question, options and a time limit in the shared form, then creates the poll in the
 * current conversation. The time limit lives in the same draft as the other fields, but only this
 * component reads and changes it.
 */
import { useEdit } from '#parts/forms/useEdit.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import type { ComposerDialogProps } from '../composerProps.ts';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import { createOptionField, type PollDraft, PollForm } from './PollForm.tsx';
import { getWrittenOptions, MAX_POLL_OPTIONS, POLL_DURATIONS } from './pollRules.ts';

/**
 * The two empty fields are created once, so their keys are the same whenever the form opens.
 */
const START: PollDraft & { readonly length: string } = {
  question: '',
  options: [createOptionField('first'), createOptionField('second')],
  allowAdd: false,
  length: 'No limit',
};
const LENGTHS = POLL_DURATIONS.map(({ text }) => ({ value: text, text }));

type NewPollProps = ComposerDialogProps & {
  /** Called just before the poll is posted. */
  onSend(): void;
};

export default function NewPoll({ onSend, onClose }: NewPollProps) {
  const conversation = useConversation();
  const { chatName } = useConversationAppearance();
  const draft = useEdit(START);
  const { length } = draft.fields;
  return (
    <PollForm
      title="Create a poll"
      subtitle={`Posting to ${chatName.startsWith('@') ? '' : '#'}${chatName}`}
      submit="Create poll"
      draft={draft}
      onSubmit={({ question, options, allowAdd }) => {
        // This runs before the request, so it has happened even if creating the poll fails.
        onSend();
        const texts = getWrittenOptions(options).map(({ text }) => text);
        // The label is turned back into minutes. A label without an entry, or an entry without
        // minutes, gives null.
        const minutes = POLL_DURATIONS.find(({ text }) => text === length)?.minutes ?? null;
        return conversation.polls.create(question, texts.slice(0, MAX_POLL_OPTIONS), allowAdd, minutes);
      }}
      onClose={onClose}
    >
      <Select
        label="Poll length"
        value={length}
        choices={LENGTHS}
        onChange={chosen => draft.edit({ length: chosen })}
      />
    </PollForm>
  );
}
