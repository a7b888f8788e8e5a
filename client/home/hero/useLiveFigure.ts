import { type RefObject, useEffect, useState, useSyncExternalStore } from 'react';
import type { CharacterPreview } from '#characters/preview/characterPreview.ts';
import { openPreview } from '#characters/preview/openPreview.ts';
import { ignoreFailure, latestOnly } from '#core/async.ts';
import { together } from '#core/listeners.ts';
import { conversations } from '#core/messages/conversations.ts';
import { api } from '#core/requests/api.ts';
import { isReducedMotion, subscribeMotion } from '#core/settings/motion.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useIsVisible } from '#core/useIsVisible.ts';
import { hear } from '#core/windowEvents.ts';

const MAX_FPS = 30;

/** The user's own character, alive in `host` as soon as it is here. Null before that, and wherever it cannot be. */
export function useLiveFigure(host: RefObject<HTMLElement | null>): CharacterPreview | null {
  const isWanted = useSettings(state => state.show3dCharacters);
  const isCalm = useSyncExternalStore(subscribeMotion, isReducedMotion);
  // Its models are large: on a slow line everybody would wait for them to see who wrote.
  const isHomeThere = conversations.store(({ data }) => data !== undefined);
  const [figure, setFigure] = useState<CharacterPreview | null>(null);
  const isSeen = useIsVisible(host);
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt begins anew
  useEffect(() => {
    if (!isWanted || !isHomeThere || !host.current) return;
    let preview: CharacterPreview | null = null;
    let changed: unknown = null;
    const show = (look: unknown) => {
      changed = look;
      preview?.setAppearance(look);
    };
    const begin = latestOnly();
    // Where there is none, the avatar stands instead.
    const close = openPreview(host.current, {
      maxFps: MAX_FPS,
      hasGround: true,
      heedsMotion: true,
      appearance: api.character(),
      onLost: () => setAttempt(last => last + 1),
      onReady(opened) {
        preview = opened;
        if (changed) opened.setAppearance(changed);
        setFigure(opened);
      },
    });
    return together([
      hear('quorvel:character-saved', ({ detail }) => show(detail)),
      hear('quorvel:character-refresh', () => {
        const isLatest = begin();
        const loading = api.character().then(look => isLatest() && show(look));
        void ignoreFailure(loading, 'the figure keeps its old look until Home is next opened');
      }),
      begin,
      close,
      () => setFigure(null),
    ]);
  }, [host, isWanted, isHomeThere, attempt]);

  useEffect(() => figure?.setAutoRotate(!isCalm), [figure, isCalm]);

  useEffect(() => figure?.setPaused(!isSeen), [figure, isSeen]);
  return figure;
}
