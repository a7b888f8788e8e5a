import type { DenLayout } from '#contract/places/denLayout.ts';

const MAX_STEPS = 50;
/** Changes from typing or moving a slider are undone together if the pauses between them are shorter than this. */
const PAUSE_MS = 600;

export type DenHistory = {
  readonly den: DenLayout;
  /** Earlier versions, newest last. */
  readonly past: readonly DenLayout[];
  /** Undone versions. The next one to redo is last. */
  readonly future: readonly DenLayout[];
  readonly changedAt: number;
  /** The drag on the plan that made the last change, if any. A whole drag is one undo step, however slow. */
  readonly drag: object | undefined;
};

/** Makes the next change a new undo step. */
const SETTLED = { changedAt: Number.NEGATIVE_INFINITY, drag: undefined };

export const createHistory = (den: DenLayout): DenHistory => ({
  den,
  past: [],
  future: [],
  ...SETTLED,
});

type Change = { readonly now: number; readonly drag: object | undefined };

export function changeDen(history: DenHistory, den: DenLayout, { now, drag }: Change): DenHistory {
  if (den === history.den) return history;
  const isNewStep = drag !== history.drag || (!drag && now - history.changedAt > PAUSE_MS);
  const past = isNewStep ? [...history.past, history.den].slice(-MAX_STEPS) : history.past;
  return { den, past, future: [], changedAt: now, drag };
}

export function undoDen(history: DenHistory): DenHistory {
  const den = history.past.at(-1);
  if (!den) return history;
  return { den, past: history.past.slice(0, -1), future: [...history.future, history.den], ...SETTLED };
}

export function redoDen(history: DenHistory): DenHistory {
  const den = history.future.at(-1);
  if (!den) return history;
  return { den, past: [...history.past, history.den], future: history.future.slice(0, -1), ...SETTLED };
}
