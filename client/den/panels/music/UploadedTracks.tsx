/*
 * Lists a den's uploaded tracks with buttons to play them, and lets the owner add and remove some.
 * A track is addressed by its position in the list, both for playing and for removing. Each button
 * therefore goes through `act`, which sends the request within the dialog's shared action and then
 * reloads the list. While that action runs, the buttons are disabled, so that no press uses an
 * outdated position.
 */
import { Play, X } from 'lucide-react';
import type { DenTrack } from '#contract/places/dens.ts';
import type { useAction } from '#core/actions/useAction.ts';
import type { LoadedData } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { denApi } from '../../denApi.ts';
import styles from './music.module.css';
import { playTrack } from './musicRequests.ts';

type UploadedTracksProps = {
  readonly tracks: LoadedData<readonly DenTrack[]>;
  /** True if the user can add and remove tracks. */
  readonly isOwner: boolean;
  /**
   * Also true while a song request to the DJ is being sent, since both tabs share one action.
   */
  readonly busy: boolean;
  readonly run: ReturnType<typeof useAction>['run'];
};

/** Queues the tracks one by one, to keep the order of the list. */
async function playAll(tracks: readonly DenTrack[]): Promise<void> {
  // The positions start at 0. If one request fails, the loop ends there: the tracks before it stay
  // queued and the later ones are not sent.
  for (const position of tracks.keys()) await playTrack(position);
}

export function UploadedTracks({ tracks, isOwner, busy, run }: UploadedTracksProps) {
  /** Reloads the list afterwards, so that the next press uses the new positions. */
  const act = (send: () => Promise<void>, done?: string) =>
    run({ errorText: 'Something went wrong.' }, async () => {
      // Reloads after a failure too, and the failure still reaches `run`. `finally` waits for a
      // promise returned by its callback, so the action can stay busy until the new list has
      // arrived. This matters after a removal: once position 0 is gone, the track at 1 moves to 0.
      await send().finally(tracks.reload);
      // Becomes the result of the action. Removing a track passes no text, as the shorter list
      // already shows that it worked.
      return done;
    });
  // "Play all" needs at least two tracks, since for a single one it would do the same as that
  // track's own button. The key of a row joins position and title, so two tracks with the same
  // title still get different keys.
  return (
    <>
      <Loaded
        from={tracks}
        loading={<p className="hint">Loading…</p>}
        empty={
          <EmptyHint
            emoji="💿"
            text={
              isOwner
                ? 'No tracks yet. Upload your own music below.'
                : 'The owner has not uploaded any tracks.'
            }
          />
        }
      >
        {list => (
          <>
            {list.length > 1 && (
              <Button
                kind="warm"
                disabled={busy}
                onClick={() => act(() => playAll(list), 'Queued every track.')}
              >
                <Play className="icon-small" />
                Play all {list.length} tracks
              </Button>
            )}
            <ol className={styles.tracks}>
              {list.map((track, position) => (
                <Track
                  // biome-ignore lint/suspicious/noArrayIndexKey: tracks are identified by their position
                  key={`${position} ${track.title}`}
                  number={position + 1}
                  title={track.title}
                  busy={busy}
                  onPlay={() => act(() => playTrack(position), 'Added to the queue.')}
                  onRemove={isOwner ? () => act(() => denApi.deleteDenTrack(position)) : undefined}
                />
              ))}
            </ol>
          </>
        )}
      </Loaded>
      {isOwner && (
        <FileButton
          className={styles.upload}
          accept=".mp3,.wav,.ogg,.m4a,.flac,audio/*"
          disabled={busy}
          onPick={file => act(() => denApi.uploadDenTrack(file), 'Uploaded.')}
        >
          <i aria-hidden="true">⬆️</i>
          <span>
            <b>Upload audio</b>
            <small>MP3, WAV, OGG, M4A or FLAC · up to 40 MB · 30 tracks</small>
          </span>
        </FileButton>
      )}
    </>
  );
}

type TrackProps = {
  /**
   * Starts at 1 for display. The requests use the position, which is one lower.
   */
  readonly number: number;
  readonly title: string;
  readonly busy: boolean;
  onPlay(): void;
  /**
   * Left out for people who don't own the den, which also leaves out the button.
   */
  onRemove?(): void;
};

/**
 * The title is repeated as a tooltip because the visible text may be cut off. It is also part of
 * the button labels, which tells the rows apart for screen readers and in the tests.
 */
const Track = ({ number, title, busy, onPlay, onRemove }: TrackProps) => (
  <li>
    <span>{number}</span>
    <b className="truncate" title={title}>
      {title}
    </b>
    <IconButton label={`Play ${title}`} data-tip="Play" disabled={busy} onClick={onPlay}>
      <Play className="icon-small" />
    </IconButton>
    {onRemove && (
      <IconButton label={`Remove ${title}`} data-tip="Remove" disabled={busy} onClick={onRemove}>
        <X className="icon-small" />
      </IconButton>
    )}
  </li>
);
