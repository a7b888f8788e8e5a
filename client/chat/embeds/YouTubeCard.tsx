/*
 * Shows a YouTube link as a still that is replaced by a player when pressed, with extra buttons
 * while there is a room TV. The heading comes from the link preview, but playback needs just the
 * video id and position from the link itself. So the video can be played before the preview
 * arrives, or without one.
 */
import { ArrowUpRight, Play } from 'lucide-react';
import { useState } from 'react';
import { pressOnce } from '#core/input/pressOnce.ts';
import { useLinkPreview } from '#core/messages/linkPreviews.ts';
import { useRoom } from '#core/navigation/room.ts';
import { type RoomTvHandle, useRoomTv } from '#core/navigation/roomTv.ts';
import { API_BASE } from '#core/platform/origins.ts';
import { getFailureText } from '#core/requests/failure.ts';
import type { LinkedVideo } from '#core/text/youTubeLinks.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './embeds.module.css';

type YouTubeCardProps = LinkedVideo & {
  readonly url: string;
};

/** A linked video. Its player loads when the user presses play. */
export function YouTubeCard({ url, videoId, position }: YouTubeCardProps) {
  // While this is undefined, the header holds two blank lines in place of the title and author, so
  // that it hardly changes height when they arrive.
  const preview = useLinkPreview(url);
  // If the still cannot be loaded, just the image goes. The button and its play icon stay, so the
  // video can still be started.
  const [hasStill, setHasStill] = useState(true);
  // Goes from false to true and not back, so the player stays until the card unmounts. The
  // player's URL carries the video id and the start in whole seconds in its fragment: a position
  // of 83.7 gives `t=83`.
  const [isPlaying, setPlaying] = useState(false);
  const tv = useRoomTv(state => state.tv);
  // Names the player and the play button for screen readers, so it needs a fallback. The visible
  // title is left out when the preview has none.
  const title = preview?.title || 'YouTube video';
  const link = { href: url, target: '_blank', rel: 'noopener noreferrer' };
  return (
    <section className={`card ${styles.video}`}>
      <header>
        <small>{preview?.siteName || 'YouTube'}</small>
        <a {...link} className={styles.go}>
          Go to link <ArrowUpRight className="icon-tiny" aria-hidden="true" />
        </a>
        {preview?.title && (
          <a {...link} className={`truncate ${styles.title}`}>
            {preview.title}
          </a>
        )}
        {preview?.authorName && <small>{preview.authorName}</small>}
        {preview === undefined && (
          <>
            <span className={styles.title}>&nbsp;</span>
            <small>&nbsp;</small>
          </>
        )}
      </header>
      {isPlaying ? (
        <iframe
          title={title}
          src={`${API_BASE}/lounge/embed#v=${videoId}&t=${Math.floor(position)}`}
          allow="autoplay; encrypted-media; picture-in-picture; fullscreen"
          referrerPolicy="strict-origin-when-cross-origin"
        />
      ) : (
        <button
          type="button"
          className={styles.still}
          aria-label={`Play ${title}`}
          onClick={() => setPlaying(true)}
        >
          {hasStill && (
            <img
              src={`https://i.ytimg.com/vi/${videoId}/hqdefault.jpg`}
              alt=""
              loading="lazy"
              referrerPolicy="no-referrer"
              onError={() => setHasStill(false)}
            />
          )}
          <Play className={styles.play} />
        </button>
      )}
      {tv && <RoomTvRow tv={tv} videoId={videoId} position={position} />}
    </section>
  );
}

/** Buttons that play or queue the video on the TV of the 3D room the user is in. */
function RoomTvRow({ tv, videoId, position }: LinkedVideo & { readonly tv: RoomTvHandle }) {
  // The status element stays in the page while this is empty, because screen readers announce
  // changes to a live region that already exists.
  const [status, setStatus] = useState('');
  // Takes a promise that is already running. The old status is cleared first, so a second press
  // with the same result still changes the text.
  const runOnTv = async (answer: Promise<void>, success: (room: string) => string) => {
    setStatus('');
    try {
      await answer;
      // The room is looked up after the TV has answered, not at the press. Without a room the text
      // reads “Playing on the room TV”.
      setStatus(success(useRoom.getState().room?.name ?? 'room'));
    } catch (failure) {
      setStatus(getFailureText(failure, 'The room TV did not respond.'));
    }
  };
  // `tv.queue` is called inside the callback, so nothing is queued unless pressOnce runs it. The
  // key contains the video id, so presses for different videos do not share one.
  return (
    <footer>
      <Button
        size="small"
        onClick={() => runOnTv(tv.play(videoId, position), room => `Playing on the ${room} TV`)}
      >
        Play on room TV
      </Button>
      <Button
        size="small"
        onClick={() =>
          pressOnce(`queue ${videoId}`, () =>
            runOnTv(tv.queue(videoId), room => `Added to the ${room} queue`),
          )
        }
      >
        Add to queue
      </Button>
      <small role="status">{status}</small>
    </footer>
  );
}
