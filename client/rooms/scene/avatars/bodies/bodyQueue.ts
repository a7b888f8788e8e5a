import type { Object3D } from 'three';
import type { CharacterBody, CharacterKit } from '#characters/body/characterBody.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { ignoreFailure, wait } from '#core/async.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';

export type BodyKit = Pick<CharacterKit, 'create' | 'prepare'>;

type BodyOrder = {
  readonly appearance: CharacterAppearance | null;
  readonly usingTablet: boolean;
  /** False if the appearance has changed again or the person has left. */
  isWanted(): boolean;
  /** Called when the body can be shown without a stutter. The caller must dispose it. */
  deliver(body: CharacterBody): void;
};

/**
 * Creates people's bodies without making the room stutter. Each body is prepared in small steps, and at most
 * one is finished per frame.
 */
export function createBodyQueue(compile: (object: Object3D) => Promise<void>) {
  const waiting: BodyOrder[] = [];
  const ready: BodyOrder[] = [];
  let kit: BodyKit | null = null;
  let isClosed = false;

  async function prepare(order: BodyOrder, { prepare }: BodyKit): Promise<void> {
    await ignoreFailure(prepare(normalizeAppearance(order.appearance)), 'making the body then takes longer');
    ready.push(order);
  }
  async function make({ appearance, usingTablet, isWanted, deliver }: BodyOrder, { create }: BodyKit) {
    const body = create(appearance, { tablet: usingTablet });
    // Some models are added to the body a moment later.
    await wait(0);
    await compile(body.object);
    if (isWanted() && !isClosed) deliver(body);
    else body.dispose();
  }

  return {
    open(from: BodyKit): void {
      kit = from;
      for (const order of waiting.splice(0)) void prepare(order, from);
    },
    order(order: BodyOrder): void {
      if (kit) void prepare(order, kit);
      else waiting.push(order);
    },
    /** Call this once per frame. */
    update(): void {
      let next = ready.shift();
      while (next && !next.isWanted()) next = ready.shift();
      if (next && kit) void make(next, kit);
    },
    dispose(): void {
      isClosed = true;
    },
  };
}
export type BodyQueue = ReturnType<typeof createBodyQueue>;
