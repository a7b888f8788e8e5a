/*
 * Shows everything known about one game: store facts, media, players and links. `useGameFacts`
 * supplies the app id, the store details, the play time and the activity records, and each part is
 * drawn from what has arrived so far. The game's own name serves as the title until the store's
 * name is loaded. One position in the list of media connects the trailer button, the strip and the
 * full viewer. The player list doesn't wait for the store, so it also appears for games without a
 * store page.
 */
import { Globe, Play, X } from 'lucide-react';
import { useState } from 'react';
import type { GameDetails } from '#contract/library/games.ts';
import { gameArtFor } from '#core/games/gameArt.ts';
import { openSteamStore } from '#core/games/steamStore.ts';
import { openExternal } from '#core/platform/openExternal.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import styles from './details.module.css';
import { GamePlayers } from './GamePlayers.tsx';
import { MediaStrip } from './MediaStrip.tsx';
import { MediaViewer } from './MediaViewer.tsx';
import { getMediaItems } from './mediaItems.ts';
import { useGameFacts } from './useGameFacts.ts';

type GameDetailsSheetProps = {
  game: string;
  onClose(): void;
};

export default function GameDetailsSheet({ game, onClose }: GameDetailsSheetProps) {
  // An `appId` of null means that the game has no store page, and the text below says so. While it
  // is undefined, the sheet still shows the loading text.
  const { appId, store, played, records } = useGameFacts(game);
  const details = store.data;
  // Index into `items` of what the viewer shows, or null while the viewer is closed. Checks must
  // compare with null, because 0 is the first item.
  const [position, setPosition] = useState<number | null>(null);
  const name = details?.name ?? game;
  // Empty until the details are loaded, which also hides the trailer button. That button looks at
  // the first item alone and opens position 0, so it relies on trailers coming before screenshots.
  const items = details ? getMediaItems(details) : [];
  // Shared by the button in the sheet and the viewer, so both search for the same words.
  const searchYouTube = () => openExternal(getYouTubeSearchUrl(`${name} official trailer`));
  return (
    <>
      <Dialog
        title={
          <>
            {name}
            {details && <Badges details={details} />}
          </>
        }
        label={`${game} details`}
        className={styles.sheet}
        onClose={onClose}
        above={<Hero key={details?.headerImage} game={game} picture={details?.headerImage} />}
        end={
          <>
            {items[0]?.kind === 'trailer' && (
              <Button size="large" onClick={() => setPosition(0)}>
                <Play fill="currentColor" />
                Watch trailer
              </Button>
            )}
            <IconButton label="Close" onClick={onClose}>
              <X />
            </IconButton>
          </>
        }
        actions={<Actions appId={appId} details={details} onYouTube={searchYouTube} />}
      >
        <div className={styles.body}>
          <div>
            {store.error && <Failure text={store.error} onRetry={store.reload} />}
            {details && (
              <>
                <Facts details={details} />
                <MediaStrip items={items} onOpen={setPosition} />
              </>
            )}
            {!details && !store.error && (
              <p role="status">
                {appId === null
                  ? 'No store page for this one. It is probably not on Steam.'
                  : 'Loading game info…'}
              </p>
            )}
          </div>
          <GamePlayers game={game} played={played} records={records} />
        </div>
      </Dialog>
      {position !== null && (
        <MediaViewer
          name={name}
          items={items}
          position={position}
          onPosition={setPosition}
          onYouTube={searchYouTube}
          onClose={() => setPosition(null)}
        />
      )}
    </>
  );
}

/**
 * The words are encoded because a game's name can contain characters with a meaning in a URL.
 * "Salt & Sea" becomes "Salt%20%26%20Sea"; a bare & would end the query after "Salt".
 */
const getYouTubeSearchUrl = (words: string) =>
  `https://www.youtube.com/results?search_query=${encodeURIComponent(words)}`;

/** The game's picture, or its icon on the game's colour. */
function Hero({ game, picture }: { game: string; picture: string | undefined }) {
  // The sheet uses the picture's address as the key of this component, so a failure is forgotten
  // when the store's picture arrives. Without that key, a broken first image would hide the new
  // one as well.
  const [hasFailed, setFailed] = useState(false);
  const { color, image } = gameArtFor(game);
  // The store's picture comes first, then the image from `gameArtFor`. If the chosen one fails to
  // load, the icon is shown without trying the other.
  const src = picture ? getMediaUrl(picture) : image;
  return (
    <div className={styles.hero} style={{ '--art': color }}>
      {src && !hasFailed ? (
        <img src={src} alt="" onError={() => setFailed(true)} />
      ) : (
        <GameIcon game={game} size={72} />
      )}
    </div>
  );
}

function Badges({ details }: { details: GameDetails }) {
  // A free game shows no price even if the store sends one. The score is compared with null, so a
  // score of 0 would still be shown.
  const { isFree, price, discount, metacritic, comingSoon } = details;
  return (
    <span className={styles.badges}>
      {isFree && <span>Free to play</span>}
      {!isFree && price && (
        <span>
          {discount > 0 && <em>-{discount}%</em>} {price}
        </span>
      )}
      {metacritic !== null && <span title="Metacritic score">Metacritic {metacritic}</span>}
      {comingSoon && <span>Coming soon</span>}
    </span>
  );
}

function Facts({ details }: { details: GameDetails }) {
  const { shortDescription, genres, features, releaseDate, developers, publishers, reviews } = details;
  // A platform that isn't supported leaves `false` in the list, which is filtered out before
  // joining. Windows and Linux without Mac give "Windows · Linux".
  const platforms = [details.windows && 'Windows', details.mac && 'Mac', details.linux && 'Linux'];
  // Rows with empty text are skipped below, so a game without publishers has no "Publisher" row.
  // The review count is turned into text here, which means that a count of 0 becomes "0" and keeps
  // its row, while a missing count has none.
  const facts = [
    ['Release', releaseDate],
    ['Developer', developers.join(', ')],
    ['Publisher', publishers.join(', ')],
    ['Platforms', platforms.filter(Boolean).join(' · ')],
    ['Steam reviews', reviews?.toLocaleString()],
  ] as const;
  // Genres and features can share a word. The set removes the repeats, which would otherwise show
  // twice and give two tags the same React key.
  return (
    <>
      <p>{shortDescription}</p>
      <div className={styles.tags}>
        {[...new Set([...genres, ...features])].map(tag => (
          <Tag key={tag}>{tag}</Tag>
        ))}
      </div>
      <dl className={styles.facts}>
        {facts.map(
          ([name, text]) =>
            text && (
              <div key={name}>
                <dt>{name}</dt>
                <dd>{text}</dd>
              </div>
            ),
        )}
      </dl>
    </>
  );
}

type ActionsProps = {
  /**
   * The store button needs an id, so it is missing both while the id is unknown and when there is
   * no store page. The YouTube search works without one.
   */
  appId: number | null | undefined;
  details: GameDetails | undefined;
  onYouTube(): void;
};

function Actions({ appId, details, onYouTube }: ActionsProps) {
  // Empty while the details are loading and for free games, so the button then reads just "View on
  // Steam".
  const price = details && !details.isFree ? details.price : '';
  // Only web links are allowed, because the store's data isn't trusted and the link could contain a script.
  const website = /^https?:\/\//i.test(details?.website ?? '') ? details?.website : undefined;
  return (
    <>
      {appId && (
        <Button kind="primary" onClick={() => openSteamStore(appId)}>
          {price ? `View on Steam · ${price}` : 'View on Steam'}
        </Button>
      )}
      <Button onClick={onYouTube}>
        <Play className="icon-small" fill="currentColor" />
        Search YouTube
      </Button>
      {website && (
        <Button kind="quiet" className={styles.website} onClick={() => openExternal(website)}>
          <Globe className="icon-small" />
          Website
        </Button>
      )}
    </>
  );
}
