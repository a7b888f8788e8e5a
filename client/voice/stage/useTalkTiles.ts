import { useLayoutEffect, useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import type { CallSession } from '../callFocus.ts';
import { talkOf, useTalk } from '../stores/talkOf.ts';
import type { TalkState } from '../talk/talkState.ts';
import { findPicked, type TalkTile, talkTiles } from './tiles.ts';

const userIdsOf = ({ peers }: TalkState) =>
  Object.fromEntries(Object.entries(peers).map(([connectionId, { userId }]) => [connectionId, userId]));

/** The tiles of a talk. Who speaks and who is muted changes nothing here, so that nothing but their own tile renders. */
export function useTalkTiles(session: CallSession): readonly TalkTile[] {
  const ownId = useAuth(state => state.user?.id ?? '');
  const hiddenVideoUsers = useSettings(state => state.hiddenVideoUsers);
  const userIds = useTalk(session, useShallow(userIdsOf));
  const selfVideo = useTalk(session, talk => talk.selfVideo);
  const selfScreen = useTalk(session, talk => talk.selfScreen);
  const videoStreams = useTalk(session, talk => talk.videoStreams);
  const screenStreams = useTalk(session, talk => talk.screenStreams);
  const watchedScreenIds = useTalk(session, talk => talk.watchedScreenIds);
  return useMemo(
    () =>
      talkTiles({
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

/** The tile that the user looks at. Until they choose, that is the `usual` one; null is their wish to see all. */
export function usePickedTile(session: CallSession, tiles: readonly TalkTile[], usual?: TalkTile) {
  const picked = useTalk(session, talk => talk.picked);
  const focused = picked === undefined ? usual : (picked && findPicked(tiles, picked)) || undefined;

  // The tile that was pressed is drawn anew in another place. For keyboards, it gets the focus again.
  const pressedId = useRef<string>(undefined);
  const pick = (tile: TalkTile | null) => {
    pressedId.current = (tile ?? focused)?.id;
    talkOf(session).pick(tile);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: that is when it has moved
  useLayoutEffect(() => {
    const id = pressedId.current;
    pressedId.current = undefined;
    if (!id || document.activeElement !== document.body) return;
    document.querySelector<HTMLElement>(`[data-tile="${id}"]`)?.focus({ preventScroll: true });
  }, [focused?.id]);
  return [focused, pick] as const;
}
