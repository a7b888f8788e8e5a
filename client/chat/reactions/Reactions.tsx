/*
 * Renders the reactions of one message as buttons that show who reacted and toggle the reader's
 * own reaction. `FirstReactions` decides how many are shown and calls back for each, while
 * `useBounce` compares the same list with the previous one to animate new emoji.
 */
import type { MessageBase } from '#contract/chat/messages.ts';
import { Reaction } from '#ui/chat/Reaction.tsx';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import type { People } from '../people.ts';
import { FirstReactions } from './FirstReactions.tsx';
import { toggleReaction } from './toggleReaction.ts';
import { useBounce } from './useBounce.ts';

type ReactionsProps = {
  readonly message: Pick<MessageBase, 'id' | 'reactions'>;
  readonly people: People;
  readonly readerId: string;
};

export function Reactions({ message, people, readerId }: ReactionsProps) {
  const conversation = useConversation();
  const { getReactionNames, hasEmojiInTips } = useConversationAppearance();
  const { id: messageId } = message;
  const list = useBounce(message.reactions);
  // This must stay below the hooks, because React needs the same hooks in every render. It also
  // lets `useBounce` see the empty list, so the very first reaction bounces too.
  if (message.reactions.length === 0) return null;
  return (
    <div ref={list} className="reacts">
      <FirstReactions reactions={message.reactions}>
        {({ emoji, userIds }) => {
          // `toggleReaction` relies on this to choose between adding and removing.
          const isMine = userIds.includes(readerId);
          const names = getReactionNames(userIds, readerId, people);
          const label = `${emoji} ${names}`;
          return (
            <Reaction
              key={emoji}
              emoji={emoji}
              count={userIds.length}
              mine={isMine}
              aria-label={label}
              data-tip={hasEmojiInTips ? label : names}
              onClick={event =>
                toggleReaction(conversation, { messageId, emoji, isMine }, event.currentTarget)
              }
            />
          );
        }}
      </FirstReactions>
    </div>
  );
}
