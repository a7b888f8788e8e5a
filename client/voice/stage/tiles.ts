import { type ByPeer, getScreenId, type TalkState, type TileKey } from '../talk/talkState.ts';

/** A tile in a talk: a person, or one of their videos. */
export type TalkTile = TileKey & {
  readonly stream: MediaStream | null;
  /** True for a shared screen that the user hasn't chosen to watch. */
  readonly awaitsWatching: boolean;
};

type Shown = Pick<
  TalkState,
  'selfVideo' | 'selfScreen' | 'videoStreams' | 'screenStreams' | 'watchedScreenIds'
> & {
  readonly ownId: string;
  /** Connection id → user id. */
  readonly userIds: ByPeer<string>;
  /** Users whose video is hidden on this device. */
  readonly hiddenVideoUsers: readonly string[];
};

type Owner = Pick<TalkTile, 'connectionId' | 'userId'>;
type Videos = { readonly camera?: MediaStream | null; readonly screen?: MediaStream | null };

function createTiles({ connectionId, userId }: Owner, { camera, screen }: Videos, isUnwatched: boolean) {
  const name = connectionId ?? 'self';
  const tiles: TalkTile[] = [];
  const add = (kind: TalkTile['kind'], stream: MediaStream | null, awaitsWatching = false) =>
    tiles.push({ id: `${name}-${kind ?? 'face'}`, connectionId, userId, kind, stream, awaitsWatching });
  if (camera) add('camera', camera);
  if (screen) add('screen', screen, isUnwatched);
  if (tiles.length === 0) add(null, null);
  return tiles;
}

/**
 * Returns a tile for each video in a talk, and one with the avatar for people without any. The user's own tiles are first.
 */
export function getTalkTiles(shown: Shown): readonly TalkTile[] {
  const { ownId, selfVideo, selfScreen, userIds, hiddenVideoUsers } = shown;
  const own = createTiles(
    { connectionId: null, userId: ownId },
    { camera: selfVideo, screen: selfScreen },
    false,
  );
  const others = Object.entries(userIds).flatMap(([connectionId, userId]) => {
    const camera = shown.videoStreams[connectionId];
    const screen = shown.screenStreams[connectionId];
    const videos = hiddenVideoUsers.includes(userId) ? {} : { camera, screen };
    const isUnwatched =
      screen !== undefined && !shown.watchedScreenIds.includes(getScreenId(userId, screen.id));
    return createTiles({ connectionId, userId }, videos, isUnwatched);
  });
  return [...own, ...others];
}

/**
 * Returns the tile that the user has picked. If its owner has reconnected under another id, that is their
 * new tile of the same kind.
 */
export function findPickedTile(tiles: readonly TalkTile[], picked: TileKey): TalkTile | undefined {
  const isSame = ({ userId, kind }: TalkTile) => userId === picked.userId && kind === picked.kind;
  return tiles.find(({ id }) => id === picked.id) ?? tiles.find(isSame);
}

const SILENT = { speaking: false, muted: false, deafened: false };

/** Returns whether someone in the talk is speaking, muted or deafened. For the user, `connectionId` is null. */
export const getSoundState = (
  talk: Pick<TalkState, 'speaking' | 'muted' | 'deafened' | 'peers'>,
  connectionId: string | null,
) => (connectionId === null ? talk : (talk.peers[connectionId] ?? SILENT));
