import { useCallback, useEffect, useRef } from 'react';
import { combineStops } from '#core/listeners.ts';
import type { Size } from '#ui/layers/placement.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { TvAnchor } from '../../scene/loungeScene.ts';
import { LoungeTvControls } from '../../tv/LoungeTvControls.tsx';
import { PROMPT } from '../controls/ScenePrompts.tsx';
import { findFreePosition, measureOccupied, type OccupiedArea } from '../freePosition.ts';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import styles from './television.module.css';

type TvBoxProps = {
  readonly userId: string;
  /** True if the TV shows a shared screen. */
  readonly isShared: boolean;
  /** Switches the TV to the video. */
  onWatch(): void;
};

/** The TV's controls. They follow the lower edge of its screen in the 3D view. */
export function TvBox({ userId, isShared, onWatch }: TvBoxProps) {
  const store = useRoomViewStore();
  const session = useRoomView(view => view.session);
  const scene = useRoomView(view => view.scene);
  const video = useRoomView(view => view.video);
  const queue = useRoomView(view => view.queue);
  const isTvFocused = useRoomView(view => view.isTvFocused);
  const tvGain = useRoomView(view => view.tvGain);
  const isDeafened = useVoice(state => state.deafened);
  const box = useTvPosition();
  const showPage = useCallback(
    (element: HTMLElement | null) => {
      // If the scene was disposed, it has already released the player.
      if (store.getState().scene === scene) scene?.setVideoElement(element);
    },
    [store, scene],
  );
  return (
    // Hidden until the scene has sent the position of the TV's screen.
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

/**
 * Keeps an element below the TV's screen. The position updates on every frame, but the controls are only measured again
 * when something else changes.
 */
function useTvPosition() {
  const store = useRoomViewStore();
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = box.current;
    const room = element?.parentElement;
    if (!element || !room) return;
    let measured: (OccupiedArea & { readonly size: Size }) | null = null;
    let last = { x: 0, y: 0, isShown: false };
    const measure = () => {
      // Removes the maximum height, to measure the full height.
      element.style.removeProperty('--most');
      const { offsetWidth: width, scrollHeight: height } = element;
      return { ...measureOccupied(room, `.${styles.box}, ${PROMPT}`), size: { width, height } };
    };
    const clearMeasurement = () => {
      measured = null;
    };
    const sizes = new ResizeObserver(clearMeasurement);
    for (const part of [room, ...room.querySelectorAll('footer > *'), ...element.children])
      sizes.observe(part);
    const panes = new MutationObserver(clearMeasurement);
    panes.observe(room, { childList: true, subtree: true });

    const placeTvControls = (anchor: TvAnchor) => {
      const isFocused = store.getState().isTvFocused;
      const isShown = anchor.visible || isFocused;
      const isKnown = measured !== null;
      measured ??= measure();
      // While the TV fills the view, its controls are above the toolbar.
      const x = isFocused ? measured.view.width / 2 : Math.round(anchor.x);
      const y = isFocused ? measured.view.height : Math.round(anchor.y);
      if (isKnown && x === last.x && y === last.y && isShown === last.isShown) return;
      last = { x, y, isShown };
      const place = isShown ? findFreePosition(last, measured.size, measured) : null;
      if (place) {
        element.style.cssText = `--x: ${place.left}px; --y: ${place.top}px; --most: ${place.height}px`;
        delete element.dataset.away;
      } else element.dataset.away = isShown ? 'crowded' : 'unseen';
    };
    store.setState({ placeTvControls });
    return combineStops([
      () => sizes.disconnect(),
      () => panes.disconnect(),
      () => store.setState({ placeTvControls: null }),
    ]);
  }, [store]);
  return box;
}
