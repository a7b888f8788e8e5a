import { useLayoutEffect, useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { getTalk, useTalk } from '../stores/talkOf.ts';
import type { TalkKind, TalkState } from '../talk/talkState.ts';
import { findPickedTile, getTalkTiles, type TalkTile } from './tiles.ts';

const getUserIds = ({ peers }: TalkState) =>
  Object.fromEntries(Object.entries(peers).map(([connectionId, { userId }]) => [connectionId, userId]));

/** Returns the tiles of a talk. They don't change when someone speaks or is muted, so only that person's tile renders. */
export function useTalkTiles(talkKind: TalkKind): readonly TalkTile[] {
  const ownId = useAuth(state => state.user?.id ?? '');
  const hiddenVideoUsers = useSettings(state => state.hiddenVideoUsers);
  const userIds = useTalk(talkKind, useShallow(getUserIds));
  const selfVideo = useTalk(talkKind, talk => talk.selfVideo);
  const selfScreen = useTalk(talkKind, talk => talk.selfScreen);
  const videoStreams = useTalk(talkKind, talk => talk.videoStreams);
  const screenStreams = useTalk(talkKind, talk => talk.screenStreams);
  const watchedScreenIds = useTalk(talkKind, talk => talk.watchedScreenIds);
  return useMemo(
    () =>
      getTalkTiles({
        ownId,
        hiddenVideoUsers,
        userIds,
        selfVideo,
        selfScreen,
        videoStreams,
        screenStreams,
        watchedScreenIds,
      }),
    [ownId, hiddenVideoUsers, userIds, selfVideo, selfScreen, videoStreams, screenStreams, watchedScreenIds],
  );
}

/**
 * Returns the focused tile, and a function that picks another one or, with null, shows all tiles. Until the user has picked
 * something, `defaultTile` is focused.
 */
export function usePickedTile(talkKind: TalkKind, tiles: readonly TalkTile[], defaultTile?: TalkTile) {
  const picked = useTalk(talkKind, talk => talk.picked);
  const focused = picked === undefined ? defaultTile : (picked && findPickedTile(tiles, picked)) || undefined;

  // The pressed tile is rendered again in another position. If it was pressed with the keyboard, it gets the focus back.
  const pressedId = useRef<string>(undefined);
  const pick = (tile: TalkTile | null) => {
    pressedId.current = (tile ?? focused)?.id;
    getTalk(talkKind).pick(tile);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the tile has moved
  useLayoutEffect(() => {
    const id = pressedId.current;
    pressedId.current = undefined;
    if (!id || document.activeElement !== document.body) return;
    document.querySelector<HTMLElement>(`[data-tile="${id}"]`)?.focus({ preventScroll: true });
  }, [focused?.id]);
  return [focused, pick] as const;
}
