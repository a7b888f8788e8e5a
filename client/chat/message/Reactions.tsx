/*
 * Draws one Reaction per emoji of a message, with its count and a tip built by reactionNames, and
 * hands clicks to toggleReaction. It keeps no state: counts and the reader's own mark are derived
 * from the message prop on every render.
 */
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { Reaction } from '#ui/talk/Reaction.tsx';
import type { People } from '../people.ts';
import { toggleReaction } from '../reactions/toggleReaction.ts';
import { reactionNames } from './reactionNames.ts';

interface ReactionsProps {
  readonly message: Pick<ChannelMessage, 'id' | 'reactions'>;
  readonly people: People;
  readonly readerId: string;
}

export function Reactions({ message, people, readerId }: ReactionsProps) {
  if (message.reactions.length === 0) return null;
  return (
    <div className="reacts">
      {message.reactions.map(({ emoji, userIds }) => {
        // Also passed to toggleReaction, so a click starts from the state that was last rendered.
        const isMine = userIds.includes(readerId);
        const tip = `${emoji} ${reactionNames(userIds, readerId, people)}`;
        return (
          <Reaction
            key={emoji}
            emoji={emoji}
            count={userIds.length}
            mine={isMine}
            aria-label={tip}
            data-tip={tip}
            onClick={event => toggleReaction(message.id, emoji, isMine, event.currentTarget)}
          />
        );
      })}
    </div>
  );
}
