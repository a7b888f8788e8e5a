import { useCallback, useEffect, useRef } from 'react';
import { together } from '#core/listeners.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { TvAnchor } from '../../scene/loungeScene.ts';
import { LoungeTvControls } from '../../tv/LoungeTvControls.tsx';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import styles from './television.module.css';
import { type TvBoxSizes, tvBoxPlace } from './tvBoxPlace.ts';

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
    <div ref={box} className={styles.box} data-away="" data-focused={isTvFocused || undefined}>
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

/** Keeps an element under the television's screen. It moves with every frame, and is measured only when sizes change. */
function useTvPlace() {
  const store = useRoomViewStore();
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = box.current;
    const view = element?.parentElement;
    if (!element || !view) return;
    const chat = view.querySelector('.lounge-social');
    let sizes: TvBoxSizes | null = null;
    let placed = '';
    const measure = (): TvBoxSizes => {
      const { left, top, width, height } = view.getBoundingClientRect();
      const spot = chat?.getBoundingClientRect();
      return {
        view: { width, height },
        content: { width: element.scrollWidth, height: element.scrollHeight },
        chat: spot ? { left: spot.left - left, right: spot.right - left, top: spot.top - top } : null,
      };
    };
    const observer = new ResizeObserver(() => {
      sizes = null;
    });
    for (const part of [view, element, ...(chat ? [chat] : [])]) observer.observe(part);
    const placeTvControls = (anchor: TvAnchor) => {
      element.toggleAttribute('data-away', !anchor.visible);
      if (!anchor.visible) return;
      sizes ??= measure();
      const { left, top, maxHeight } = tvBoxPlace(anchor, sizes);
      const place = `--x: ${Math.round(left)}px; --y: ${Math.round(top)}px; --most: ${maxHeight}px`;
      if (place !== placed) element.style.cssText = place;
      placed = place;
    };
    store.setState({ placeTvControls });
    return together([() => observer.disconnect(), () => store.setState({ placeTvControls: null })]);
  }, [store]);
  return box;
}
