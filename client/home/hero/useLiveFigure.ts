import { type RefObject, useEffect, useState, useSyncExternalStore } from 'react';
import type { CharacterPreview } from '#characters/preview/characterPreview.ts';
import { ignoreFailure } from '#core/async.ts';
import { api } from '#core/requests/api.ts';
import { isReducedMotion, subscribeMotion } from '#core/settings/motion.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useIsSeen } from '#core/useIsSeen.ts';

const MAX_FPS = 30;
/** The preview leaves room around people; the island has none to spare. */
const CLOSER = 0.84;

/** The user's own character, alive in `host` as soon as it is here. Null before that, and wherever it cannot be. */
export function useLiveFigure(host: RefObject<HTMLElement | null>): CharacterPreview | null {
  const isWanted = useSettings(state => state.show3dCharacters);
  const isCalm = useSyncExternalStore(subscribeMotion, isReducedMotion);
  const [figure, setFigure] = useState<CharacterPreview | null>(null);
  const isSeen = useIsSeen(host);

  useEffect(() => {
    const element = host.current;
    if (!isWanted || isCalm || !element) return;
    let isHere = true;
    let preview: CharacterPreview | null = null;
    const start = async () => {
      const [{ createCharacterPreview }, appearance] = await Promise.all([
        import('#characters/preview/characterPreview.ts'),
        api.character(),
      ]);
      if (!isHere) return;
      const created = await createCharacterPreview(element, { maxFps: MAX_FPS, hasGround: true });
      if (!isHere) return created.dispose();
      preview = created;
      created.zoom(CLOSER);
      created.setAppearance(appearance);
      setFigure(created);
    };
    void ignoreFailure(start(), 'the avatar stands there instead');
    return () => {
      isHere = false;
      preview?.dispose();
      setFigure(null);
    };
  }, [host, isWanted, isCalm]);

  useEffect(() => figure?.setPaused(!isSeen), [figure, isSeen]);
  return figure;
}
