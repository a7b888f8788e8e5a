/*
 * Shows the reactions to one table entry and lets the current user add or withdraw them. A click
 * on a reaction and a choice in the picker take the same path: the wanted state is worked out from
 * the reactions on screen, sent to the server, and the response is shown until the row brings a
 * new list. The busy flag of that one action also keeps the picker from opening during a save.
 */
import { SmilePlus } from 'lucide-react';
import { useState } from 'react';
import type { TableRow } from '#contract/chat/channelTables.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { api } from '#core/requests/api.ts';
import { joinNames } from '#core/text/format.ts';
import { Reaction } from '#ui/chat/Reaction.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { FirstReactions } from '../reactions/FirstReactions.tsx';
import { useBounce } from '../reactions/useBounce.ts';
import styles from './table.module.css';

const ReactionPicker = lazyComponent(() => import('#parts/ReactionPicker.tsx'));

type TableRowReactionsProps = {
  readonly channelId: string;
  readonly row: TableRow;
  readonly currentUserId: string;
  readonly usersById: ReadonlyMap<string, Pick<PublicUser, 'displayName'>>;
};

export function TableRowReactions({ channelId, row, currentUserId, usersById }: TableRowReactionsProps) {
  /** The server's last response, used until the table is reloaded. */
  const [answered, setAnswered] = useState({ after: row.reactions, reactions: row.reactions });
  // Compares the arrays by identity. As long as the row still has the array the response was based
  // on, the response is newer. Once a reload brings another array, the row wins, and the old
  // response needs no clearing.
  const reactions = answered.after === row.reactions ? answered.reactions : row.reactions;
  const list = useBounce(reactions);
  const [pickerAt, setPickerAt] = useState<Element | null>(null);
  const { busy, outcome, run } = useAction();

  const toggle = (emoji: string) => {
    const isMine = reactions.some(one => one.emoji === emoji && one.userIds.includes(currentUserId));
    return run({ errorText: 'Something went wrong.' }, async () => {
      const now = await api.setTableRowReaction(channelId, row.id, emoji, !isMine);
      // `row` is the one from the time of the click, so a reload during the request makes this
      // response count as outdated. Without a list in the response, the reactions on screen stay.
      setAnswered({ after: row.reactions, reactions: now ?? reactions });
      // Not reached if the request fails, so the picker then stays open for another try.
      setPickerAt(null);
    });
  };
  const getName = (id: string) =>
    id === currentUserId ? 'You' : (usersById.get(id)?.displayName ?? 'Former member');
  return (
    <div ref={list} className={styles.reactions}>
      <FirstReactions reactions={reactions}>
        {({ emoji, userIds }) => (
          <Reaction
            key={emoji}
            emoji={emoji}
            count={userIds.length}
            mine={userIds.includes(currentUserId)}
            aria-label={`${emoji}, ${userIds.length} reactions`}
            aria-disabled={busy}
            data-tip={joinNames(userIds.map(getName))}
            onClick={() => toggle(emoji)}
          />
        )}
      </FirstReactions>
      <IconButton
        label="Add reaction"
        className={styles.add}
        aria-haspopup="dialog"
        aria-expanded={pickerAt !== null}
        aria-disabled={busy}
        // Doesn't open the picker while a reaction is being saved: the response would close it.
        onClick={({ currentTarget }) => busy || setPickerAt(currentTarget)}
      >
        <SmilePlus className="icon-small" />
      </IconButton>
      {outcome && <OutcomeLine {...outcome} />}
      {pickerAt && <ReactionPicker anchor={pickerAt} onPick={toggle} onClose={() => setPickerAt(null)} />}
    </div>
  );
}
