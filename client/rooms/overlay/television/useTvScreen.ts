import { useEffect, useState } from 'react';
import type { TalkTile } from '#voice/stage/tiles.ts';
import { setWatching } from '#voice/stage/watching.ts';
import { screenIdOf } from '#voice/talk/talkState.ts';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import { chosenShare, type ShareWish, shareToShow } from './shareToShow.ts';

/** A screen that someone shares in the voice channel. */
export type SharedScreen = TalkTile & { readonly stream: MediaStream };

const isScreen = (tile: TalkTile): tile is SharedScreen => tile.kind === 'screen' && tile.stream !== null;

const idOf = ({ userId, stream }: SharedScreen) => screenIdOf(userId, stream.id);

/** Decides which shared screen is on the room's TV on this device. */
export function useTvScreen(tiles: readonly TalkTile[]) {
  const store = useRoomViewStore();
  const scene = useRoomView(view => view.scene);
  const [choice, setChoice] = useState<ShareWish>({ picked: null, shown: null, off: null });
  const screens = tiles.filter(isScreen);
  const shares = screens.map(screen => ({ id: idOf(screen), screen }));
  const shown = shareToShow(shares, choice);
  if (choice.shown !== (shown?.id ?? null)) setChoice({ ...choice, shown: shown?.id ?? null });

  const stream = shown?.screen.stream ?? null;
  useEffect(() => scene?.setScreen(stream), [scene, stream]);
  // Leaves the close-up view when the TV has nothing to show.
  useEffect(
    () => (stream ? () => store.getState().scene?.setScreenFocus(false) : undefined),
    [stream, store],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same screen is a new object on every render
  useEffect(() => {
    const screen = shown?.screen;
    if (!screen || screen.connectionId === null) return;
    setWatching('voice', screen, true);
    return () => setWatching('voice', screen, false);
  }, [stream]);

  return {
    screens,
    chosen: chosenShare(shares, choice)?.screen,
    isShown: shown !== undefined,
    /** Shows a screen on the TV. */
    show(screen: SharedScreen) {
      const id = idOf(screen);
      setChoice({ picked: id, shown: id, off: null });
    },
    takeOff: () => setChoice({ ...choice, shown: null, off: shown?.id ?? choice.off }),
  };
}
