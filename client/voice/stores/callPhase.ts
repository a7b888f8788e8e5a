import type { CallState } from './callState.ts';

/**
 * Progress of the call on this device. Each phase can also lead back to `none`.
 *
 * - Calling someone: `calling` → `ringing there` → `joining` → `talking`.
 * - Two people calling each other: `calling` → `accepted early` → `joining` → `talking`.
 * - Being called: `ringing here` → `answering` → `joining` → `talking`.
 * - Taking over a call from another device: `joining` → `talking`.
 */
export type CallPhase =
  | 'none'
  /** The server hasn't confirmed the user's call yet. A `CallEnded` that arrives now is about the previous call. */
  | 'calling'
  /** Both people were calling each other, so the call was accepted before the server had confirmed it. */
  | 'accepted early'
  | 'ringing there'
  | 'ringing here'
  /** The user has accepted, but the server may not know yet. The call keeps ringing until it does. */
  | 'answering'
  /** Waiting until the server lets the user in. */
  | 'joining'
  | 'talking';

/** The status that views see in each phase. */
export const STATUS_BY_PHASE: Readonly<Record<CallPhase, Pick<CallState, 'status' | 'connecting'>>> = {
  none: { status: 'idle', connecting: false },
  calling: { status: 'outgoing', connecting: false },
  'accepted early': { status: 'outgoing', connecting: false },
  'ringing there': { status: 'outgoing', connecting: false },
  'ringing here': { status: 'incoming', connecting: false },
  answering: { status: 'active', connecting: true },
  joining: { status: 'active', connecting: true },
  talking: { status: 'active', connecting: false },
};
