/*
 * Keeps at most one emoji sprite in the scene for a pet. `update` has to run every frame: it
 * creates the sprite for a new treat, moves it with the pet's tag, and removes it when its time is
 * up or the tag is gone.
 */
import type { Object3D, Scene, Sprite } from 'three';
import type { ActiveTreat } from '../../../session/loungeSession.ts';
import { paintEmoji } from '../signs/pictures.ts';
import { createSign, removeSign } from '../signs/sign.ts';

const SIZE = 0.45;
const RISES_MS = 2_200;

/** Shows a treat that rises from the pet's name. */
export function createPetTreat(scene: Scene) {
  let last = 0;
  let shown: { readonly sign: Sprite; readonly until: number } | null = null;
  function clear(): void {
    if (shown) removeSign(shown.sign);
    shown = null;
  }
  return {
    get sign(): Sprite | undefined {
      return shown?.sign;
    },
    update(given: ActiveTreat | undefined, tag: Object3D | null | undefined, now: number): void {
      // Without a tag, `last` stays unchanged, so the treat can still appear if a tag arrives
      // before it expires.
      if (given && given.id !== last && given.expiresAt > now && tag) {
        clear();
        last = given.id;
        shown = { sign: createSign(paintEmoji(given.emoji), SIZE, SIZE), until: given.expiresAt };
        scene.add(shown.sign);
      }
      if (!shown) return;
      if (now >= shown.until || !tag) {
        clear();
        return;
      }
      const { position } = shown.sign;
      position.setFromMatrixPosition(tag.matrixWorld);
      // The height follows from the time left: 1,100 ms before the end, it is 0.25 + 0.5 * 0.35 =
      // 0.425 above the tag.
      position.y += 0.25 + (1 - (shown.until - now) / RISES_MS) * 0.35;
    },
    dispose: clear,
  };
}
