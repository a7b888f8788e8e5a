/*
 * Puts the music window of a den together. The music store supplies what plays in the den's
 * channel, `useLoaded` supplies the uploaded tracks, and `useDj` handles song requests. Both tabs
 * send their requests through one shared action, so they are busy together and report in the same
 * line at the bottom. Only the chosen tab is mounted, which is why state that must outlast a
 * switch lives here.
 */
import { useState } from 'react';
import type { MusicState } from '#contract/voice/music.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { useMusic } from '#core/music/music.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { NoteLine } from '#ui/notices/NoteLine.tsx';
import { NowPlaying } from '#voice/music/NowPlaying.tsx';
import { denApi } from '../../denApi.ts';
import { PanelDialog } from '../PanelDialog.tsx';
import { AskDj } from './AskDj.tsx';
import { MusicTransport } from './MusicTransport.tsx';
import styles from './music.module.css';
import { UploadedTracks } from './UploadedTracks.tsx';
import { useDj } from './useDj.ts';

type RecordPlayerDialogProps = {
  /** ID of the den's owner. The den's voice channel has the same ID. */
  readonly ownerId: string;
  /**
   * True adds the controls for uploading and removing tracks. Playing is open to everyone.
   */
  readonly owner: boolean;
  /** Increases whenever the uploaded tracks change. */
  readonly version: number;
  onClose(): void;
};

/**
 * Gives one of three texts, for example `Paused: Slow Tide`. A channel without music state and one
 * without a current track read the same.
 */
function getIntro(music: MusicState | undefined): string {
  if (!music?.current) return 'Pick something to play for everyone in the room.';
  return `${music.paused ? 'Paused' : 'Now playing'}: ${music.current.title}`;
}

/** Shows what plays in a den, and lets people choose more music. */
export default function RecordPlayerDialog({ ownerId, owner, version, onClose }: RecordPlayerDialogProps) {
  const [tab, setTab] = useState<'dj' | 'tracks'>('dj');
  const music = useMusic(({ byChannel }) => byChannel[ownerId]);
  // Loads whichever tab is open, because the label of the second tab shows the number of tracks.
  const tracks = useLoaded(ownerId, {
    load: () => denApi.denTracks(ownerId),
    getErrorText: () => 'Could not load the playlist.',
    version,
  });
  // The outcome of this action takes the place of an error from the DJ, so one note at most is
  // visible.
  const { isBusyWith, outcome, run } = useAction();
  // Called here and not in `AskDj`, so that the request text and the wait are kept while the other
  // tab is open.
  const dj = useDj(ownerId, run);
  return (
    <PanelDialog
      overline="RECORD PLAYER"
      title="Music"
      label="Record player"
      intro={getIntro(music)}
      closeLabel="Close music"
      className={styles.player}
      above={<Deck music={music} />}
      onClose={onClose}
    >
      <NowPlaying channelId={ownerId} variant="panel" />
      {music?.current && <MusicTransport ownerId={ownerId} state={music} />}
      <Tabs
        label="Music source"
        value={tab}
        onChange={setTab}
        tabs={[
          ['dj', '🎧 Ask the DJ'],
          ['tracks', <>💿 Uploaded tracks {tracks.data && <small>{tracks.data.length}</small>}</>],
        ]}
      />
      {tab === 'dj' && dj.wait && <Waiting for={dj.wait} />}
      {tab === 'dj' && <AskDj {...dj} busy={isBusyWith('')} />}
      {tab === 'tracks' && <UploadedTracks tracks={tracks} isOwner={owner} busy={isBusyWith('')} run={run} />}
      {outcome ? <NoteLine {...outcome} /> : dj.error && <NoteLine text={dj.error} isError />}
    </PanelDialog>
  );
}

/** A record on a turntable. It turns while music plays. */
function Deck({ music }: { music: MusicState | undefined }) {
  const cover = music?.current?.thumbnailUrl;
  // False both when paused and when nothing is loaded. The markup turns false into undefined,
  // because React would otherwise write the attribute as `data-playing="false"`, which a selector
  // for the bare attribute still matches.
  const isPlaying = Boolean(music?.current && !music.paused);
  return (
    <div className={styles.deck} data-playing={isPlaying || undefined} aria-hidden="true">
      <span className={styles.disc}>
        <i style={cover ? { backgroundImage: `url("${CSS.escape(getMediaUrl(cover))}")` } : undefined} />
      </span>
      <span className={styles.needle} />
    </div>
  );
}

/**
 * The keys are the values that `dj.wait` can have besides null. Each entry is a title followed by
 * a hint, and `Waiting` relies on that order.
 */
const WAITING = {
  answer: ['Asking the DJ…', 'Looking for your song.'],
  music: [
    'The DJ is warming up',
    'Joining the room and loading the song. This can take 10–30 seconds, then you will hear it.',
  ],
} as const;

function Waiting({ for: what }: { for: keyof typeof WAITING }) {
  const [title, hint] = WAITING[what];
  return (
    <div className={styles.waiting} role="status">
      <i aria-hidden="true" />
      <p>
        <b>{title}</b>
        {hint}
      </p>
    </div>
  );
}
