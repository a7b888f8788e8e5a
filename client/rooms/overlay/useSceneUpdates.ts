/*
 * Passes React state on to the 3D scene and the session, with a separate effect for each kind of
 * data. The effects that feed the scene also depend on the scene itself, so they run again when it
 * is replaced. Derived data is memoized, so that a render with the same input sends nothing. The
 * den's contents are the exception: they are only sent when their key changes within the same
 * scene.
 */
import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import type { People } from '#chat/people.ts';
import { usePresence } from '#core/people/presence.ts';
import type { TalkTile } from '#voice/stage/tiles.ts';
import { groupGameActivities } from '../themes/gameActivities.ts';
import type { DenInRoom } from './denInRoom.ts';
import { useRoomView } from './roomView.ts';

type SceneData = {
  readonly tiles: readonly TalkTile[];
  readonly people: People;
  readonly den?: DenInRoom;
  /** True if nothing covers the room, so that it can be controlled. */
  readonly isInputOn: boolean;
};

/** Updates the scene with data that it shows but doesn't load itself. Every new scene receives all of it. */
export function useSceneUpdates({ tiles, people, den, isInputOn }: SceneData): void {
  const scene = useRoomView(view => view.scene);
  const session = useRoomView(view => view.session);
  const avatars = useRoomView(view => view.avatars);
  const isFirstPerson = useRoomView(view => view.isFirstPerson);
  useEffect(() => scene?.setInputEnabled(isInputOn), [scene, isInputOn]);
  useEffect(() => scene?.setFirstPerson(isFirstPerson), [scene, isFirstPerson]);

  // Camera tiles without a stream are left out, and if a user has several with one, the last wins.
  // A new Map on every render would run the effect below each time.
  const cameras = useMemo(
    () =>
      new Map(
        tiles.flatMap(({ kind, stream, userId }) =>
          kind === 'camera' && stream ? [[userId, stream] as const] : [],
        ),
      ),
    [tiles],
  );
  useEffect(() => scene?.setCameraFeeds(cameras), [scene, cameras]);

  const activities = usePresence(state => state.activities);
  const groups = useMemo(
    () =>
      groupGameActivities(
        avatars.map(({ userId: id }) => {
          const person = people.get(id);
          return {
            id,
            name: person?.displayName ?? 'Member',
            color: person?.accentColor,
            game: activities[id],
          };
        }),
      ),
    [avatars, people, activities],
  );
  useEffect(() => scene?.setGameActivities(groups), [scene, groups]);

  const isDecorating = den?.isDecorating ?? false;
  // `void` discards the result, because React would take a returned value for a cleanup function.
  useEffect(() => void session?.setDecorating(isDecorating), [session, isDecorating]);
  useDenInScene(den);
}

function useDenInScene(den: DenInRoom | undefined) {
  const scene = useRoomView(view => view.scene);
  /**
   * The scene and the den that were built last. A new scene builds the latest den by itself, so there
   * is no need to rebuild it.
   */
  const built = useRef<{ scene: typeof scene; key?: string }>({ scene: null });
  const key = den?.key;
  // Reads the den and the scene of the latest render when the frame comes. New data under the same
  // key doesn't cause a build.
  const build = useEffectEvent(() => den && scene?.setDen(den.data));
  useEffect(() => {
    // Has to be compared before the next line overwrites the record. If the key goes from “a” to
    // “b” in one scene, the den is built. If a new scene then arrives with “b”, it is only
    // recorded.
    const isBuilt = built.current.scene !== scene || built.current.key === key;
    built.current = { scene, key };
    if (isBuilt) return;
    // The cleanup cancels a waiting build, so several new keys within one frame lead to one build.
    const frame = requestAnimationFrame(() => build());
    return () => cancelAnimationFrame(frame);
  }, [scene, key]);

  const text = den?.dashboard?.text;
  // Reduced to a boolean, so that a new `onOpen` function on every render doesn't run the effect.
  const canOpen = den?.dashboard?.onOpen !== undefined;
  useEffect(() => {
    if (text !== undefined) scene?.setDenDashboard(text, canOpen);
  }, [scene, text, canOpen]);
  const isMusicPlaying = den?.isMusicPlaying;
  useEffect(() => {
    // `false` has to reach the scene too, so only a missing value is skipped.
    if (isMusicPlaying !== undefined) scene?.setDenMusic(isMusicPlaying);
  }, [scene, isMusicPlaying]);
}
