/*
 * Lists the latest direct conversations, each with a preview, its age and its unread count, and
 * opens one on a click. The conversations and the unread counts come from two separate stores and
 * are joined by conversation id. While the conversations are undefined, a placeholder shows; the
 * empty hint waits for a list that is really empty.
 */
import { conversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { openConversation } from '#core/navigation/goTo.ts';
import { compactAgo } from '#core/text/format.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { coverSpoilers } from '#rules/text/messagePreview.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Count } from '#ui/marks/Count.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { addFriend } from '../friends/friendsPage.ts';
import { RowsPlaceholder } from '../HomeLoadError.tsx';
import { HubCard } from './HubCard.tsx';
import styles from './rows.module.css';

const MAX_SHOWN = 6;

export function RecentMessages() {
  const { data } = conversations.store();
  const isKnown = data !== undefined;
  const unread = useSocial(state => state.unread);
  // Takes the first six in the store's order without sorting them. Missing data becomes an empty
  // list, so the code below needs no check of its own. The heading counts these rows, not all
  // conversations.
  const shown = (data ?? []).slice(0, MAX_SHOWN);
  return (
    <HubCard title="Recent messages" count={isKnown ? shown.length : undefined} width={4}>
      {!isKnown && <RowsPlaceholder rows={3} />}
      {isKnown && shown.length === 0 && (
        <EmptyHint emoji="💬" text="No conversations yet. Say hi to someone!">
          <Button onClick={addFriend}>Find a friend</Button>
        </EmptyHint>
      )}
      <ul>
        {shown.map(({ id, user, lastMessage, lastAt }) => {
          // A conversation without an entry has nothing unread, so it gets 0 and no highlight.
          const count = unread[id] ?? 0;
          return (
            <li key={id}>
              <button
                type="button"
                className={joinClasses(styles.row, count > 0 && styles.unread)}
                onClick={() => openConversation(id)}
              >
                <HomeFace person={user} size={36} />
                <span className="grow">
                  <b className="truncate">{user.displayName}</b>
                  <small className="truncate">{coverSpoilers(lastMessage) || 'Say hi 👋'}</small>
                </span>
                <time dateTime={lastAt}>{compactAgo(lastAt)}</time>
                <Count n={count} />
              </button>
            </li>
          );
        })}
      </ul>
    </HubCard>
  );
}
