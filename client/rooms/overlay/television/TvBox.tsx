import { useCallback, useEffect, useRef } from 'react';
import { together } from '#core/listeners.ts';
import type { Size } from '#ui/layers/placement.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { TvAnchor } from '../../scene/loungeScene.ts';
import { LoungeTvControls } from '../../tv/LoungeTvControls.tsx';
import { clearPlace, type TakenPlaces, takenIn } from '../clearPlace.ts';
import { PROMPT } from '../controls/ScenePrompts.tsx';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import styles from './television.module.css';

type TvBoxProps = {
  readonly userId: string;
  /** The television shows somebody's screen. */
  readonly isShared: boolean;
  /** Shows the video instead. */
  onWatch(): void;
};

/** The television's controls, under its screen wherever the camera sees that. */
export function TvBox({ userId, isShared, onWatch }: TvBoxProps) {
  const store = useRoomViewStore();
  const session = useRoomView(view => view.session);
  const scene = useRoomView(view => view.scene);
  const video = useRoomView(view => view.video);
  const queue = useRoomView(view => view.queue);
  const isTvFocused = useRoomView(view => view.isTvFocused);
  const tvGain = useRoomView(view => view.tvGain);
  const isDeafened = useVoice(state => state.deafened);
  const box = useTvPlace();
  const showPage = useCallback(
    (element: HTMLElement | null) => {
      // A scene that is gone has let go of the page by itself.
      if (store.getState().scene === scene) scene?.setVideoElement(element);
    },
    [store, scene],
  );
  return (
    // Away until the scene has told where it sees the screen.
    <div ref={box} className={styles.box} data-away="unseen" data-focused={isTvFocused || undefined}>
      <LoungeTvControls
        video={video}
        queue={queue}
        userId={userId}
        session={session}
        onElement={showPage}
        focused={isTvFocused}
        onFocus={focused => scene?.setScreenFocus(focused)}
        watching={!isShared}
        onWatch={onWatch}
        deafened={isDeafened}
        tvGain={tvGain}
      />
    </div>
  );
}

/** Keeps an element under the television's screen. It moves with every frame, and is measured only when something else changes. */
function useTvPlace() {
  const store = useRoomViewStore();
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = box.current;
    const room = element?.parentElement;
    if (!element || !room) return;
    let measured: (TakenPlaces & { readonly size: Size }) | null = null;
    let last = { x: 0, y: 0, isShown: false };
    const measure = () => {
      // As large as it would like to be.
      element.style.removeProperty('--most');
      const { offsetWidth: width, scrollHeight: height } = element;
      return { ...takenIn(room, `.${styles.box}, ${PROMPT}`), size: { width, height } };
    };
    const forget = () => {
      measured = null;
    };
    const sizes = new ResizeObserver(forget);
    for (const part of [room, ...room.querySelectorAll('footer > *'), ...element.children])
      sizes.observe(part);
    const panes = new MutationObserver(forget);
    panes.observe(room, { childList: true, subtree: true });

    const placeTvControls = (anchor: TvAnchor) => {
      const isFocused = store.getState().isTvFocused;
      const isShown = anchor.visible || isFocused;
      const isKnown = measured !== null;
      measured ??= measure();
      // While only the television is looked at, the controls stand over the bar.
      const x = isFocused ? measured.view.width / 2 : Math.round(anchor.x);
      const y = isFocused ? measured.view.height : Math.round(anchor.y);
      if (isKnown && x === last.x && y === last.y && isShown === last.isShown) return;
      last = { x, y, isShown };
      const place = isShown ? clearPlace(last, measured.size, measured) : null;
      if (place) {
        element.style.cssText = `--x: ${place.left}px; --y: ${place.top}px; --most: ${place.height}px`;
        delete element.dataset.away;
      } else element.dataset.away = isShown ? 'crowded' : 'unseen';
    };
    store.setState({ placeTvControls });
    return together([
      () => sizes.disconnect(),
      () => panes.disconnect(),
      () => store.setState({ placeTvControls: null }),
    ]);
  }, [store]);
  return box;
}
