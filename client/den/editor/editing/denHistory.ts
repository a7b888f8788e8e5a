import type { DenLayout } from '#contract/places/denLayout.ts';

const STEPS_KEPT = 50;
/** What is dragged, slid or typed without a longer pause is one step back. */
const PAUSE_MS = 600;

/** The den being edited, with what it was and what was undone. */
export type DenHistory = {
  readonly den: DenLayout;
  /** The newest last. */
  readonly past: readonly DenLayout[];
  /** The next one last. */
  readonly future: readonly DenLayout[];
  readonly changedAt: number;
};

export const newHistory = (den: DenLayout): DenHistory => ({
  den,
  past: [],
  future: [],
  changedAt: Number.NEGATIVE_INFINITY,
});

export function changeDen(history: DenHistory, den: DenLayout, now: number): DenHistory {
  if (den === history.den) return history;
  const isNewStep = now - history.changedAt > PAUSE_MS;
  const past = isNewStep ? [...history.past, history.den].slice(-STEPS_KEPT) : history.past;
  return { den, past, future: [], changedAt: now };
}

export function undoDen(history: DenHistory): DenHistory {
  const den = history.past.at(-1);
  if (!den) return history;
  return { ...history, den, past: history.past.slice(0, -1), future: [...history.future, history.den] };
}

export function redoDen(history: DenHistory): DenHistory {
  const den = history.future.at(-1);
  if (!den) return history;
  return { ...history, den, past: [...history.past, history.den], future: history.future.slice(0, -1) };
}
