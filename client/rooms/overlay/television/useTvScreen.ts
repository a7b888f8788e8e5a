import { useEffect, useState } from 'react';
import type { TalkTile } from '#voice/stage/tiles.ts';
import { setWatching } from '#voice/stage/watching.ts';
import { screenIdOf } from '#voice/talk/talkState.ts';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import { chosenShare, type ShareWish, shareToShow } from './shareToShow.ts';

/** A screen that somebody in the voice channel shares. */
export type SharedScreen = TalkTile & { readonly stream: MediaStream };

const isScreen = (tile: TalkTile): tile is SharedScreen => tile.kind === 'screen' && tile.stream !== null;

const idOf = ({ userId, stream }: SharedScreen) => screenIdOf(userId, stream.id);

/** Which of the shared screens is on the room's television, on this device. */
export function useTvScreen(tiles: readonly TalkTile[]) {
  const store = useRoomViewStore();
  const scene = useRoomView(view => view.scene);
  const [wish, setWish] = useState<ShareWish>({ picked: null, shown: null, off: null });
  const screens = tiles.filter(isScreen);
  const shares = screens.map(screen => ({ id: idOf(screen), screen }));
  const shown = shareToShow(shares, wish);
  if (wish.shown !== (shown?.id ?? null)) setWish({ ...wish, shown: shown?.id ?? null });

  const stream = shown?.screen.stream ?? null;
  useEffect(() => scene?.setScreen(stream), [scene, stream]);
  // Goes back from the close view when the television turns empty.
  useEffect(
    () => (stream ? () => store.getState().scene?.setScreenFocus(false) : undefined),
    [stream, store],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same screen comes in a new record each time
  useEffect(() => {
    const screen = shown?.screen;
    if (!screen || screen.connectionId === null) return;
    setWatching('voice', screen, true);
    return () => setWatching('voice', screen, false);
  }, [stream]);

  return {
    screens,
    chosen: chosenShare(shares, wish)?.screen,
    isShown: shown !== undefined,
    /** Puts it on the television. */
    show(screen: SharedScreen) {
      const id = idOf(screen);
      setWish({ picked: id, shown: id, off: null });
    },
    takeOff: () => setWish({ ...wish, shown: null, off: shown?.id ?? wish.off }),
  };
}
