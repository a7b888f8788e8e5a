/*
 * Runs a 3D preview inside a span and steers it for as long as the component is mounted. The first
 * effect opens the preview and hands it to the parent through `onChange`; the parent passes it
 * back as `figure`, and the other effects then set its rotation, pausing and gaze. Saved or
 * refreshed appearances arrive as window events and go to the same preview.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import type { CharacterPreview } from '#characters/preview/characterPreview.ts';
import { openPreview } from '#characters/preview/openPreview.ts';
import { createLatestCheck, ignoreFailure } from '#core/async.ts';
import { combineStops } from '#core/listeners.ts';
import { useIsVisible } from '#core/page/useIsVisible.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { api } from '#core/requests/api.ts';
import { isReducedMotion, subscribeMotion } from '#core/settings/motion.ts';
import { useSettings } from '#core/settings/settings.ts';
import styles from './hero.module.css';

const MAX_FPS = 30;

type LiveCharacterProps = {
  /**
   * Null until the parent has stored what `onChange` reported, so the effects below skip a null
   * figure and run again once it is set.
   */
  figure: CharacterPreview | null;
  /** Called with the character when it is ready, and with null when it is removed. */
  onChange(figure: CharacterPreview | null): void;
};

/** The user's own character in 3D, which looks at the pointer. Empty if 3D is unavailable or switched off. */
export default function LiveCharacter({ figure, onChange }: LiveCharacterProps) {
  const host = useRef<HTMLSpanElement>(null);
  const isWanted = useSettings(state => state.show3dCharacters);
  const isCalm = useSyncExternalStore(subscribeMotion, isReducedMotion);
  const isSeen = useIsVisible(host);
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: run again for each attempt
  useEffect(() => {
    if (!isWanted || !host.current) return;
    let preview: CharacterPreview | null = null;
    // Holds the last appearance received through an event. A save can arrive while the preview is
    // still opening, and `onReady` then applies it over the one the preview was opened with.
    let changed: unknown = null;
    const show = (appearance: unknown) => {
      changed = appearance;
      preview?.setAppearance(appearance);
    };
    const start = createLatestCheck();
    // If the 3D preview can't open, the avatar stays visible.
    const close = openPreview(host.current, {
      maxFps: MAX_FPS,
      hasGround: true,
      heedsMotion: true,
      appearance: api.character(),
      // A new attempt number reruns this effect, which closes the lost preview and opens another
      // one.
      onLost: () => setAttempt(last => last + 1),
      onReady(opened) {
        preview = opened;
        if (changed) opened.setAppearance(changed);
        onChange(opened);
      },
    });
    // `start` is also among the stops, so that a refresh still loading at cleanup no longer counts
    // as the latest. `onChange` is a dependency of the effect: a parent that passes a new function
    // on each render would close and reopen the preview each time.
    return combineStops([
      subscribeWindowEvent('quorvel:character-saved', ({ detail }) => show(detail)),
      subscribeWindowEvent('quorvel:character-refresh', () => {
        const isLatest = start();
        const loading = api.character().then(appearance => isLatest() && show(appearance));
        void ignoreFailure(loading, 'the character keeps its previous appearance until Home is opened again');
      }),
      start,
      close,
      () => onChange(null),
    ]);
  }, [isWanted, attempt, onChange]);

  useEffect(() => figure?.setAutoRotate(!isCalm), [figure, isCalm]);

  useEffect(() => figure?.setPaused(!isSeen), [figure, isSeen]);

  useEffect(() => {
    const hero = host.current?.closest('section');
    const stage = host.current;
    if (!hero || !stage || !figure) return;
    const follow = ({ clientX, clientY }: PointerEvent) => {
      if (isReducedMotion()) return;
      const heroBox = hero.getBoundingClientRect();
      const stageBox = stage.getBoundingClientRect();
      // Zero at the centre of the stage, and 1 at half the width of the hero to its right. In a
      // hero 1000 px wide, a pointer 250 px to the right gives 250 / 500 = 0.5. The stage need not
      // be in the middle of the hero, so x can pass 1 and is clamped below.
      const x = (clientX - stageBox.left - stageBox.width / 2) / (heroBox.width / 2);
      // Positive is up, unlike in page coordinates. Zero is a third of the way down the stage.
      const y = (stageBox.top + stageBox.height / 3 - clientY) / heroBox.height;
      figure.lookAt(Math.max(-1, Math.min(1, x)), Math.max(-1, Math.min(1, y)));
    };
    const leave = () => figure.lookAt(0, 0);
    hero.addEventListener('pointermove', follow);
    hero.addEventListener('pointerleave', leave);
    return () => {
      hero.removeEventListener('pointermove', follow);
      hero.removeEventListener('pointerleave', leave);
    };
  }, [figure]);
  return <span ref={host} className={styles.live} />;
}
