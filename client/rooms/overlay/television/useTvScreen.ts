/*
 * Keeps the user's choice of screen and applies it to the scene and to the voice connection. On
 * each render, the shared screens are filtered from the tiles and the choice decides which one is
 * shown. The effects depend on its stream, because the tile objects change between renders.
 */
import { useEffect, useState } from 'react';
import type { TalkTile } from '#voice/stage/tiles.ts';
import { setWatching } from '#voice/stage/watching.ts';
import { getScreenId } from '#voice/talk/talkState.ts';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import { getChosenShare, getShareToShow, type ShareChoice } from './shareToShow.ts';

export type SharedScreen = TalkTile & { readonly stream: MediaStream };

const isScreen = (tile: TalkTile): tile is SharedScreen => tile.kind === 'screen' && tile.stream !== null;

const getId = ({ userId, stream }: SharedScreen) => getScreenId(userId, stream.id);

/** Chooses which shared screen is on the room's TV. Other people's TVs aren't affected. */
export function useTvScreen(tiles: readonly TalkTile[]) {
  const store = useRoomViewStore();
  const scene = useRoomView(view => view.scene);
  const [choice, setChoice] = useState<ShareChoice>({ picked: null, shown: null, off: null });
  const screens = tiles.filter(isScreen);
  const shares = screens.map(screen => ({ id: getId(screen), screen }));
  const shown = getShareToShow(shares, choice);
  // Remembers an automatically shown screen, so that it stays when another one moves ahead of it
  // in the list. React renders again at once, and the comparison then finds equal IDs, which ends
  // the loop.
  if (choice.shown !== (shown?.id ?? null)) setChoice({ ...choice, shown: shown?.id ?? null });

  const stream = shown?.screen.stream ?? null;
  useEffect(() => scene?.setScreen(stream), [scene, stream]);
  // Leaves the close-up view when the TV stops showing this shared screen.
  useEffect(
    () => (stream ? () => store.getState().scene?.setScreenFocus(false) : undefined),
    [stream, store],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same screen is a new object on every render
  useEffect(() => {
    const screen = shown?.screen;
    // A screen without a connection ID isn't reported as watched.
    if (!screen || screen.connectionId === null) return;
    setWatching('voice', screen, true);
    return () => setWatching('voice', screen, false);
  }, [stream]);

  return {
    screens,
    chosen: getChosenShare(shares, choice)?.screen,
    isShown: shown !== undefined,
    show(screen: SharedScreen) {
      const id = getId(screen);
      // Clearing `off` is necessary, because `getShareToShow` would otherwise keep hiding a screen
      // that was taken off before.
      setChoice({ picked: id, shown: id, off: null });
    },
    takeOff: () => setChoice({ ...choice, shown: null, off: shown?.id ?? choice.off }),
  };
}
