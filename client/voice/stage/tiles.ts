import { type ByPeer, screenIdOf, type TalkState, type TileKey } from '../talk/talkState.ts';

/** One person or one picture of theirs on the screen of a talk. */
export type TalkTile = TileKey & {
  readonly stream: MediaStream | null;
  /** A shared screen that the user has not chosen to watch. */
  readonly awaitsWatching: boolean;
};

type Shown = Pick<
  TalkState,
  'selfVideo' | 'selfScreen' | 'videoStreams' | 'screenStreams' | 'watchedScreenIds'
> & {
  readonly ownId: string;
  /** Connection id → user id. */
  readonly userIds: ByPeer<string>;
  /** The users whose pictures the user does not want to see. */
  readonly hiddenVideoUsers: readonly string[];
};

type Owner = Pick<TalkTile, 'connectionId' | 'userId'>;
type Pictures = { readonly camera?: MediaStream | null; readonly screen?: MediaStream | null };

function tilesOf({ connectionId, userId }: Owner, { camera, screen }: Pictures, isUnwatched: boolean) {
  const name = connectionId ?? 'self';
  const tiles: TalkTile[] = [];
  const add = (kind: TalkTile['kind'], stream: MediaStream | null, awaitsWatching = false) =>
    tiles.push({ id: `${name}-${kind ?? 'face'}`, connectionId, userId, kind, stream, awaitsWatching });
  if (camera) add('camera', camera);
  if (screen) add('screen', screen, isUnwatched);
  if (tiles.length === 0) add(null, null);
  return tiles;
}

/** Everybody in a talk, oneself first: a tile for each of their pictures, or one with their face. */
export function talkTiles(shown: Shown): readonly TalkTile[] {
  const { ownId, selfVideo, selfScreen, userIds, hiddenVideoUsers } = shown;
  const own = tilesOf(
    { connectionId: null, userId: ownId },
    { camera: selfVideo, screen: selfScreen },
    false,
  );
  const others = Object.entries(userIds).flatMap(([connectionId, userId]) => {
    const camera = shown.videoStreams[connectionId];
    const screen = shown.screenStreams[connectionId];
    const pictures = hiddenVideoUsers.includes(userId) ? {} : { camera, screen };
    const isUnwatched =
      screen !== undefined && !shown.watchedScreenIds.includes(screenIdOf(userId, screen.id));
    return tilesOf({ connectionId, userId }, pictures, isUnwatched);
  });
  return [...own, ...others];
}

/**
 * The tile that the user has picked. When a connection was lost and is back under another id, that is the same
 * person's tile of the same kind.
 */
export function findPicked(tiles: readonly TalkTile[], picked: TileKey): TalkTile | undefined {
  const isSame = ({ userId, kind }: TalkTile) => userId === picked.userId && kind === picked.kind;
  return tiles.find(({ id }) => id === picked.id) ?? tiles.find(isSame);
}

const SILENT = { speaking: false, muted: false, deafened: false };

/** How somebody in the talk sounds: the user themselves without a connection. */
export const soundOf = (
  talk: Pick<TalkState, 'speaking' | 'muted' | 'deafened' | 'peers'>,
  connectionId: string | null,
) => (connectionId === null ? talk : (talk.peers[connectionId] ?? SILENT));
