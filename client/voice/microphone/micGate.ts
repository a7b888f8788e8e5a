/** The noise gate: nothing is sent while the microphone's level is below the user's threshold. */
type MicGate = { readonly open: boolean; readonly holdUntil: number };

export const OPEN_GATE: MicGate = { open: true, holdUntil: 0 };

/** How long the gate stays open after the last loud moment, so that the ends of words aren't cut off. */
const HOLD_MS = 400;

/** Returns the next state of the gate. `level` is null if it can't be measured, and then everything is sent. */
export function micGate(gate: MicGate, level: number | null, threshold: number, now: number): MicGate {
  if (level === null || threshold <= 0) return { open: true, holdUntil: gate.holdUntil };
  if (level >= threshold) return { open: true, holdUntil: now + HOLD_MS };
  return { open: now <= gate.holdUntil, holdUntil: gate.holdUntil };
}
