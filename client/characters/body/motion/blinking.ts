const SHUT_SECONDS = 0.14;

type Eyelid = {
  /** All morph influences of a mesh, the index of the one that closes the eye, and its value when closed. */
  readonly influences: number[];
  readonly morph: number;
  readonly weight: number;
};

export function createBlinking(eyelids: readonly Eyelid[]) {
  let wait = 2 + 3 * Math.random();
  return {
    update(step: number): void {
      wait -= step;
      if (wait < -SHUT_SECONDS) wait = 2.5 + 3.5 * Math.random();
      for (const { influences, morph, weight } of eyelids) influences[morph] = wait < 0 ? weight : 0;
    },
    open(): void {
      for (const { influences, morph } of eyelids) influences[morph] = 0;
    },
  };
}
