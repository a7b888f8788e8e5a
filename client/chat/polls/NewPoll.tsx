import { useState } from 'react';
import { Select } from '#ui/controls/lists/Select.tsx';
import type { ComposerDialogProps } from '../composerProps.ts';
import { useConversation, useLook } from '../conversationContext.ts';
import { postOnce } from '../drafts/postOnce.ts';
import { emptyOption, PollForm } from './PollForm.tsx';
import { MAX_POLL_OPTIONS, POLL_DURATIONS, writtenOptions } from './pollRules.ts';

const START = { question: '', options: [emptyOption('first'), emptyOption('second')], allowAdd: false };
const LENGTHS = POLL_DURATIONS.map(({ text }) => ({ value: text, text }));

/** Makes a poll for the conversation around it. */
export default function NewPoll({ onClose }: ComposerDialogProps) {
  const conversation = useConversation();
  const { chatName } = useLook();
  const [length, setLength] = useState('No limit');
  return (
    <PollForm
      keptAs={`new in ${conversation.id}`}
      title="Create a poll"
      subtitle={`Posting to ${chatName.startsWith('@') ? '' : '#'}${chatName}`}
      submit="Create poll"
      start={START}
      onSubmit={({ question, options, allowAdd }, written) => {
        const texts = writtenOptions(options).map(({ text }) => text);
        const minutes = POLL_DURATIONS.find(({ text }) => text === length)?.minutes ?? null;
        return postOnce(written, length, {
          conversation,
          isIt: ({ poll }) => poll?.question === question,
          send: () =>
            conversation.polls.create(question, texts.slice(0, MAX_POLL_OPTIONS), allowAdd, minutes),
        });
      }}
      onClose={onClose}
    >
      <Select label="Poll length" value={length} choices={LENGTHS} onChange={setLength} />
    </PollForm>
  );
}
