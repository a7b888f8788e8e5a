/** The noise gate: nothing is sent while the microphone hears less than the user's threshold. */
type MicGate = { readonly open: boolean; readonly holdUntil: number };

export const OPEN_GATE: MicGate = { open: true, holdUntil: 0 };

/** It stays open so long after the last loud moment, so that no word loses its end. */
const HOLD_MS = 400;

/** The gate after one look at the level. `level` is null while nothing can be measured: then all is sent. */
export function micGate(gate: MicGate, level: number | null, threshold: number, now: number): MicGate {
  if (level === null || threshold <= 0) return { open: true, holdUntil: gate.holdUntil };
  if (level >= threshold) return { open: true, holdUntil: now + HOLD_MS };
  return { open: now <= gate.holdUntil, holdUntil: gate.holdUntil };
}
