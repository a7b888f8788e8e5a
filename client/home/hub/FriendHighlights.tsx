/*
 * Lists recent news about friends in a card: redecorated rooms, played games and watched titles.
 * The caller loads the data and passes it in as `news`, and `Loaded` receives it along with the
 * placeholder, the empty hint and the function that draws the list. Each row then looks up its
 * friend and picks its text and its action by the item's kind: a visit button for a room, a Steam
 * link for a game, and the poster for a watched title.
 */
import { DoorOpen } from 'lucide-react';
import type { HighlightItem } from '#contract/people/activity.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { canVisitDens, useDenVisit } from '#core/navigation/denVisit.ts';
import { openWatchActivity } from '#core/navigation/watchTarget.ts';
import { watchActivityText } from '#core/people/activity/watchActivityText.ts';
import { useFriend } from '#core/people/friends.ts';
import { agoShort } from '#core/text/format.ts';
import { WatchActivityArt } from '#parts/activity/WatchActivityArt.tsx';
import { GameLink } from '#parts/games/GameLink.tsx';
import { HomeFace } from '#parts/HomeFace.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { RowsPlaceholder, useHasHomeLoadError } from '../HomeLoadError.tsx';
import { HubCard } from './HubCard.tsx';
import type { useHighlights } from './hubData.ts';
import styles from './rows.module.css';

// Lazy-loaded, because `SteamLink` includes the lists of games.
const SteamLink = lazyComponent(async () => ({
  default: (await import('#parts/games/SteamLink.tsx')).SteamLink,
}));

/**
 * Limits only the rows. The number in the heading counts all items, so 8 highlights give a heading
 * of 8 above at most 6 rows.
 */
const MAX_SHOWN = 6;

export function FriendHighlights({ news }: { news: ReturnType<typeof useHighlights> }) {
  const hasTrouble = useHasHomeLoadError();
  // Undefined until the first data arrives, which also keeps the number out of the heading, as
  // `HubCard` leaves out an undefined count.
  const items = news.data?.items;
  return (
    <HubCard title="Friend highlights" count={items?.length} width={4}>
      <Loaded
        // If nothing on the page can be loaded, it already shows one error for everything.
        from={{ data: items, error: hasTrouble ? '' : news.error, reload: news.reload }}
        loading={<RowsPlaceholder rows={2} />}
        empty={
          <EmptyHint
            emoji="✨"
            text="Nothing new yet. Friends' rooms, games and watched activity show up here."
          />
        }
      >
        {items => (
          <ul className={styles.highlights} data-testid="hub-highlights">
            {items.slice(0, MAX_SHOWN).map(item => (
              <HighlightRow key={`${item.kind} ${item.userId} ${item.at}`} item={item} />
            ))}
          </ul>
        )}
      </Loaded>
    </HubCard>
  );
}

function HighlightRow({ item }: { item: HighlightItem }) {
  const { kind, userId, at, game, watch } = item;
  // The item carries only the user's id, so the name and the face come from the friends store. The
  // hook has to stay above the early return, because React needs the same hooks in each render.
  const friend = useFriend(userId);
  // An item whose user isn't found among the friends has no row. It still takes up one of the
  // places, since the list is cut before the rows are rendered.
  if (!friend) return null;
  const { displayName } = friend;
  return (
    <li className={styles.row}>
      <HomeFace person={friend} size={36} />
      <span className="grow">
        <b className="truncate">{displayName}</b>
        <span className={styles.what}>
          <small className={kind === 'game' ? styles.game : 'truncate'}>
            {kind === 'room' && '🛋️ Redecorated their room'}
            {kind === 'watch' && watch && watchActivityText(watch)}
            {kind === 'game' && (
              <>
                🎮 Played{' '}
                <GameLink game={game} className="truncate">
                  {game}
                </GameLink>
              </>
            )}
          </small>
          <small>
            <span className={styles.dot}> · </span>
            {agoShort(at)}
          </small>
        </span>
      </span>
      {watch && <Art watch={watch} />}
      {kind === 'room' && canVisitDens() && (
        <IconButton
          label={`Visit ${displayName}'s room`}
          data-testid="highlight-visit"
          onClick={() => useDenVisit.getState().visit(userId, displayName)}
        >
          <DoorOpen />
        </IconButton>
      )}
      {kind === 'game' && game && <SteamLink game={game} />}
    </li>
  );
}

/** The poster of a title. A click opens its details if the catalogue has them. */
function Art({ watch }: { watch: NonNullable<HighlightItem['watch']> }) {
  const art = <WatchActivityArt activity={watch} />;
  // Without a catalogue id there are no details to open, so the poster stays a plain picture
  // instead of becoming a button that does nothing.
  if (watch.tmdbId === null) return art;
  const name = `View ${watch.title}`;
  return (
    <button type="button" title={name} aria-label={name} onClick={() => openWatchActivity(watch)}>
      {art}
    </button>
  );
}
