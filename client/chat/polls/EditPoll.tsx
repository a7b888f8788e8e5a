/*
 * Lets the user change an existing poll in the shared form. The draft starts from the poll as it
 * was when the form opened, and saving compares it with both that poll and the current one.
 */
import { useState } from 'react';
import type { Poll } from '#contract/chat/messages.ts';
import type { ConversationPolls } from '#core/messages/conversation.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { createOptionField, type PollDraft, PollForm } from './PollForm.tsx';
import { getEditedOptions } from './pollRules.ts';

type EditPollProps = {
  /** The current poll, even if it has changed since the form opened. */
  readonly poll: Poll;
  onSave: NonNullable<ConversationPolls['edit']>;
  onClose(): void;
};

export default function EditPoll({ poll, onSave, onClose }: EditPollProps) {
  // State keeps the poll of the first render, so votes or edits that arrive meanwhile don't
  // replace what is being typed.
  const [opened] = useState(poll);
  const fields = opened.options.map(({ id, text }) => ({ key: `${id}`, id, text }));
  // A poll with a single option gets an empty second field.
  const draft = useEdit<PollDraft>({
    question: opened.question,
    options: fields.length < 2 ? [...fields, createOptionField('second')] : fields,
    allowAdd: opened.allowAdd,
  });
  return (
    <PollForm
      title="Edit poll"
      subtitle="Fix typos, rename options or add more. Removing an option also clears its votes."
      submit="Save changes"
      draft={draft}
      onSubmit={({ question, allowAdd, options }) =>
        onSave(poll.id, question, allowAdd, getEditedOptions(options, opened, poll))
      }
      onClose={onClose}
    />
  );
}
