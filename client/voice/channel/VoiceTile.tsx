/*
 * Connects the general person tile to the voice channel's data. It looks up the face, flashes
 * during a soundboard sound, builds the details for the user menu and, on a shared screen, adds a
 * mark with its viewers. Presses and the menu target go up to the parent, while watching is
 * switched directly through the shared watching function.
 */
import { Eye } from 'lucide-react';
import { joinNames } from '#core/text/format.ts';
import { Glass } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Faces } from '#ui/people/Faces.tsx';
import { type Face, PersonTile } from '../stage/PersonTile.tsx';
import type { TalkTile } from '../stage/tiles.ts';
import { setWatching } from '../stage/watching.ts';
import { useVoice } from '../stores/voice.ts';
import type { UserMenuTarget } from '../UserMenu.tsx';
import { getVoiceFace, type People } from './people.ts';
import styles from './voiceScreen.module.css';

type VoiceTileProps = {
  tile: TalkTile;
  people: People;
  isLarge?: boolean;
  onPress(): void;
  onWatch?(): void;
  onMenu(target: UserMenuTarget): void;
};

/** A tile in a voice channel. Adds what only channels have: soundboard sounds, and the viewers of a shared screen. */
export function VoiceTile({ tile, people, isLarge, onPress, onWatch, onMenu }: VoiceTileProps) {
  // The connection id can be null. Such a tile gets no menu handler, and the menu's stream check
  // tests for null before looking the id up.
  const { userId, connectionId, kind, awaitsWatching } = tile;
  // Someone without an entry in the store counts as not playing a sound.
  const isFlashing = useVoice(state => state.soundUsers[userId] ?? false);
  const face: Face = getVoiceFace(people, userId);
  // Reads the streams at the moment the menu opens instead of subscribing to them, so the target
  // is a snapshot. The toggle passes on the current waiting state: true starts watching a screen
  // that still waits, and false stops one that is being watched.
  const openMenu = (at: { x: number; y: number }) =>
    onMenu({
      ...at,
      userId,
      name: face.name,
      // If the user has hidden this person's video, the tile shows their avatar, but the sound of their screen still plays.
      hasStream:
        kind !== 'camera' && connectionId !== null && connectionId in useVoice.getState().screenStreams,
      screen:
        kind === 'screen'
          ? { isWatched: !awaitsWatching, onToggle: () => setWatching('voice', tile, awaitsWatching) }
          : undefined,
    });
  return (
    <PersonTile
      talkKind="voice"
      tile={tile}
      face={face}
      className={joinClasses(isFlashing && styles.flash)}
      onPress={onPress}
      onWatch={onWatch}
      onMenu={connectionId === null ? undefined : openMenu}
      marks={kind === 'screen' && <Watchers sharerId={userId} people={people} withFaces={isLarge} />}
    />
  );
}

/**
 * A shared constant, because the selector must return the same reference while nobody is watching.
 * A new empty array on each call would look like a change to the store hook.
 */
const NO_USER_IDS: readonly string[] = [];
const MAX_FACES = 3;

type WatchersProps = {
  sharerId: string;
  people: People;
  withFaces?: boolean;
};

function Watchers({ sharerId, people, withFaces }: WatchersProps) {
  const watcherIds = useVoice(state => state.watchers[sharerId] ?? NO_USER_IDS);
  // Comes after the store hook, since hooks have to run on each render, even when there is nothing
  // to show.
  if (watcherIds.length === 0) return null;
  // Names all viewers, including those beyond the face limit, so the tooltip and the text for
  // screen readers stay complete.
  const names = joinNames(watcherIds.map(id => getVoiceFace(people, id).name));
  // With 5 viewers this gives the first 3 faces, and +2 is shown after them. Small tiles show just
  // the number 5.
  const faces = watcherIds.slice(0, MAX_FACES).map(id => ({ id, ...getVoiceFace(people, id) }));
  return (
    <Glass small className={styles.watchers} data-tip={`Watching: ${names}`}>
      <Eye className="icon-small" />
      <span className="visually-hidden">Watching: {names}</span>
      <span aria-hidden="true">{watcherIds.length}</span>
      {withFaces && <Faces people={faces} size={20} />}
      {withFaces && watcherIds.length > MAX_FACES && (
        <span aria-hidden="true">+{watcherIds.length - MAX_FACES}</span>
      )}
    </Glass>
  );
}
