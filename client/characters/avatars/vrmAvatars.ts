/*
 * Gives callers a usable character body at once, while its avatar model is still loading. An empty
 * group stands in as the root, and the animated avatar, or the fallback if something fails, is
 * added to it later. Until then, the seat height and a requested emote are remembered, while poses
 * and head turns are dropped. Measured rigs come from one store shared by the whole module.
 */
import { Group } from 'three';
import type { StylizedLook } from '#rules/appearance/bodies.ts';
import { createModelStore } from '#scene/modelStore.ts';
import { loadModel } from '#scene/models.ts';
import { AVATAR_FRAMES } from '../accessories/attachFrames.ts';
import type { Dress } from '../accessories/dress.ts';
import { type CharacterBody, USUAL_HEIGHT } from '../body/characterBody.ts';
import { isEmoteId } from '../body/motion/moment.ts';
import type { MotionStyles } from '../body/motion/motionStyles.ts';
import { USUAL_SEAT } from '../body/motion/seatedLegs.ts';
import { createVrmAnimator } from './vrmAnimator.ts';
import { analyseVrmRig } from './vrmRig.ts';

type AvatarOptions = {
  readonly look: StylizedLook;
  readonly styles: MotionStyles;
  readonly dress: Dress;
  /** Creates the character that is shown if the model can't be loaded. */
  readonly fallback: () => CharacterBody;
};

const rigs = createModelStore(
  async ({ file, height }: StylizedLook) =>
    analyseVrmRig(await loadModel(`characters/avatars/${file}`), height),
  ({ scene }) => scene,
);

/** Creates bodies from complete avatar models. A model is loaded when someone first uses it. */
export function loadVrmAvatar() {
  // Serves purely as an identity: the store gets the same object when rigs are acquired and when
  // they are released.
  const user = {};
  let isDisposed = false;
  const load = (look: StylizedLook) => rigs.acquire(user, look);

  return {
    load,
    /** Returns the body immediately. It becomes visible when its model has loaded. */
    create({ look, styles, dress, fallback }: AvatarOptions): CharacterBody {
      const object = new Group();
      let body: CharacterBody | null = null;
      let isGone = false;
      let pendingEmote = '';
      let seat = USUAL_SEAT;

      // Applies the latest seat height before the body becomes visible, since `setSeat` may have
      // been called during loading.
      const show = (arrived: CharacterBody) => {
        body = arrived;
        arrived.setSeat(seat);
        object.add(arrived.object);
      };
      load(look)
        .then(rig => {
          // Disposal during loading finds no body to dispose, so an animator created after it
          // would never be cleaned up.
          if (isGone || isDisposed) return;
          show(
            createVrmAnimator({
              rig,
              styles,
              dress: body => dress({ ...body, frames: AVATAR_FRAMES[look.file] }),
            }),
          );
          // Has to follow `show`, which sets `body`.
          if (pendingEmote) body?.emote(pendingEmote);
        })
        .catch(() => {
          // Because the catch comes after the `then`, it also covers errors thrown while the
          // animator is being built.
          if (!isGone && !isDisposed) show(fallback());
        });

      return {
        object,
        get labelOffset() {
          // Estimates the offset from the look until a body exists: a height of 1.5 gives -0.3.
          return body ? body.labelOffset : look.height - USUAL_HEIGHT;
        },
        animate: (pose, step, pace) => body?.animate(pose, step, pace),
        emote(name) {
          if (body) return body.emote(name);
          if (!isEmoteId(name)) return false;
          pendingEmote = name;
          return true;
        },
        turnHead: (yaw, pitch) => body?.turnHead(yaw, pitch),
        getHeadTop: into => body?.getHeadTop(into) ?? object.localToWorld(into.set(0, look.height, 0)),
        get backDepth() {
          return body?.backDepth ?? 0;
        },
        setSeat(height) {
          seat = height;
          body?.setSeat(height);
        },
        dispose() {
          // Leaves the rig alone, as other bodies may be using it.
          isGone = true;
          body?.dispose();
          object.clear();
        },
      };
    },
    /** Call this after disposing all bodies created here. */
    dispose(): void {
      isDisposed = true;
      rigs.release(user);
    },
  };
}
