/*
 * Shows the display names of the people typing in the current conversation, leaving out the
 * reader. The ids come from the conversation's state and the names from `people`.
 */
import { TypingDots } from '#ui/marks/LiveSigns.tsx';
import { useConversationState } from './conversationContext.ts';
import type { People } from './people.ts';

interface TypingLineProps {
  readonly people: People;
  readonly readerId: string;
}

/** Who is writing. The line is always there, so that nothing moves when somebody begins. */
export function TypingLine({ people, readerId }: TypingLineProps) {
  // An id without a known person still counts, as "Someone", so the verb agrees: one name gives
  // "is", two give "are".
  const names = useConversationState(({ typing }) => typing)
    .filter(id => id !== readerId)
    .map(id => people.get(id)?.displayName ?? 'Someone');
  return (
    <div className="typing" role="status">
      {names.length > 0 && (
        <>
          <TypingDots />
          <span className="cut">
            <bdi>{names.join(' and ')}</bdi> {names.length === 1 ? 'is' : 'are'} typing
          </span>
        </>
      )}
    </div>
  );
}
