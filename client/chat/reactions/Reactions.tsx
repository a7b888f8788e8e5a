import { useState } from 'react';
import type { MessageBase } from '#contract/chat/messages.ts';
import { Reaction } from '#ui/chat/Reaction.tsx';
import { useConversation, useLook } from '../conversationContext.ts';
import { leaveButton } from '../message/leaveButton.ts';
import type { People } from '../people.ts';
import { toggleReaction } from './toggleReaction.ts';

/** As many as are shown at first. */
const MOST = 20;

type ReactionsProps = {
  readonly message: Pick<MessageBase, 'id' | 'reactions'>;
  readonly people: People;
  readonly readerId: string;
};

export function Reactions({ message, people, readerId }: ReactionsProps) {
  const conversation = useConversation();
  const { reactionNames, hasEmojiInTips } = useLook();
  const [showsAll, setShowsAll] = useState(false);
  const { id: messageId } = message;
  if (message.reactions.length === 0) return null;
  const shown = showsAll ? message.reactions : message.reactions.slice(0, MOST);
  const others = message.reactions.length - shown.length;
  return (
    <div className="reacts">
      {shown.map(({ emoji, userIds }) => {
        const isMine = userIds.includes(readerId);
        const names = reactionNames(userIds, readerId, people);
        const label = `${emoji} ${names}`;
        return (
          <Reaction
            key={emoji}
            emoji={emoji}
            count={userIds.length}
            mine={isMine}
            aria-label={label}
            data-tip={hasEmojiInTips ? label : names}
            onClick={event => toggleReaction(conversation, { messageId, emoji, isMine }, event.currentTarget)}
          />
        );
      })}
      {others > 0 && (
        <button
          type="button"
          className="react"
          onClick={({ currentTarget }) => {
            leaveButton(currentTarget);
            setShowsAll(true);
          }}
        >
          +{others} more
        </button>
      )}
    </div>
  );
}
