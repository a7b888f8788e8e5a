import type { LinkState } from '../linkStates.ts';

/** Why a link doesn't work: it has never connected, it lost its connection, or it is connected but receives no audio. */
type Trouble = 'connect' | 'transport' | 'stall';

export type RepairAction = 'restartIce' | 'rebuild' | 'rebuildRelay' | 'giveUp';

/** All times are in milliseconds. */
export type LinkHealth = {
  readonly state: LinkState;
  readonly connectedOnce: boolean;
  readonly trouble: Trouble | null;
  /** When the trouble started. Moves forward after a sleep, because that time doesn't count. */
  readonly badSince: number;
  /** Number of repairs already tried for this trouble. */
  readonly step: number;
  /** Number of audio packets received, and when it last changed. */
  readonly packets: number | null;
  readonly packetsAt: number;
  readonly sampleAt: number;
  readonly poor: boolean;
  readonly poorRun: number;
  readonly goodRun: number;
  /** True if repairs didn't bring the audio back although the link is connected. The peer may have nothing to send. */
  readonly stallDone: boolean;
};

export type HealthSample = {
  readonly now: number;
  readonly conn: RTCPeerConnectionState;
  /** Undefined if no statistics were taken. Null if they had no incoming audio. */
  readonly packets?: number | null;
  readonly loss?: number;
  readonly rttMs: number | null;
  readonly polite: boolean;
  readonly passive: boolean;
};

/** When each of the four repair steps is due, counted from the start of the trouble. */
const THRESHOLDS: Readonly<Record<Trouble, readonly [number, number, number, number]>> = {
  connect: [6_000, 12_000, 20_000, 45_000],
  transport: [2_500, 9_000, 17_000, 45_000],
  stall: [5_000, 11_000, 19_000, 30_000],
};
/** The polite side rebuilds later, so that the two sides don't discard each other's new connection. */
const POLITE_EXTRA_MS = 4_000;
const STALLED_AFTER = 5_000;
const SLEPT_AFTER = 6_000;
const RECONNECTING_AFTER = 2_500;
const POOR_LOSS = 0.08;
const POOR_RTT = 400;
/** The quality of a link changes after this many equal measurements in a row. */
const MEASUREMENTS_TO_CHANGE = 3;

export const createLinkHealth = (now: number): LinkHealth => ({
  state: 'connecting',
  connectedOnce: false,
  trouble: 'connect',
  badSince: now,
  step: 0,
  packets: null,
  packetsAt: now,
  sampleAt: now,
  poor: false,
  poorRun: 0,
  goodRun: 0,
  stallDone: false,
});

/** Returns the health of the connection that replaces a failed one. Its packet count starts at zero. */
export function getHealthAfterRebuild(health: LinkHealth, askedByPeer: boolean): LinkHealth {
  // If the peer has just rebuilt the connection, this side skips its own rebuild and continues with the next step.
  const step = askedByPeer ? Math.min(3, Math.max(health.step, 1) + 1) : health.step;
  return { ...health, packets: null, step };
}

/**
 * Call this when either side has reconnected to the server. Repairs can't work while one is offline,
 * so their time starts again.
 */
export const getHealthAfterReconnect = (health: LinkHealth, now: number): LinkHealth => ({
  ...health,
  badSince: now,
  step: Math.min(health.step, 1),
});

/** Returns the next state of a link, and the repair that is due. */
export function stepLinkHealth(
  previous: LinkHealth,
  sample: HealthSample,
): { readonly health: LinkHealth; readonly action: RepairAction | null } {
  const checked = sample.packets === undefined ? previous : updatePackets(previous, sample);
  const health =
    sample.conn === 'connected'
      ? updateConnected(previous, checked, sample)
      : updateDisconnected(checked, sample);
  const { action, ...repaired } = getNextRepair(health, sample);
  const next = { ...health, ...repaired };
  return { health: { ...next, state: getLinkState(next, sample.now) }, action };
}

function updatePackets(health: LinkHealth, { now, conn, packets }: HealthSample): LinkHealth {
  const gap = now - health.sampleAt;
  const slept = gap > SLEPT_AFTER ? gap : 0;
  const checked = {
    ...health,
    sampleAt: now,
    // Clamped, because a time from during the sleep would move into the future.
    packetsAt: Math.min(now, health.packetsAt + slept),
    badSince: health.trouble ? Math.min(now, health.badSince + slept) : health.badSince,
  };
  // A lower count is progress, too: the peer answered with a new connection, whose count starts at zero.
  const progressed = conn === 'connected' && Boolean(packets) && packets !== health.packets;
  return progressed ? { ...checked, packets: packets ?? null, packetsAt: now, stallDone: false } : checked;
}

function updateConnected(previous: LinkHealth, checked: LinkHealth, sample: HealthSample): LinkHealth {
  const { now, packets, loss, passive } = sample;
  const isBack = checked.trouble === 'connect' || checked.trouble === 'transport';
  const isHeardAgain = checked.trouble === 'stall' && checked.packets !== previous.packets;
  let health: LinkHealth = {
    ...checked,
    connectedOnce: true,
    packetsAt: isBack ? now : checked.packetsAt,
    ...((isBack || isHeardAgain) && { trouble: null, step: 0 }),
  };
  const mayStall = packets !== undefined && !health.trouble && !health.stallDone && !passive;
  if (mayStall && now - health.packetsAt >= STALLED_AFTER)
    health = { ...health, trouble: 'stall', badSince: health.packetsAt, step: 0 };
  return loss === undefined ? health : { ...health, ...updateQuality(health, loss, sample.rttMs ?? 0) };
}

function updateQuality({ poor, poorRun, goodRun }: LinkHealth, loss: number, rttMs: number) {
  const isBad = loss > POOR_LOSS || rttMs > POOR_RTT;
  const runs = isBad ? { poorRun: poorRun + 1, goodRun: 0 } : { poorRun: 0, goodRun: goodRun + 1 };
  return {
    ...runs,
    poor: runs.poorRun >= MEASUREMENTS_TO_CHANGE || (poor && runs.goodRun < MEASUREMENTS_TO_CHANGE),
  };
}

function updateDisconnected(health: LinkHealth, { now, conn }: HealthSample): LinkHealth {
  if (health.trouble || conn === 'closed') return health;
  return { ...health, trouble: health.connectedOnce ? 'transport' : 'connect', badSince: now, step: 0 };
}

type Repair = { readonly action: RepairAction | null } & Partial<LinkHealth>;

function getNextRepair({ trouble, step, badSince }: LinkHealth, sample: HealthSample): Repair {
  if (!trouble || sample.passive) return { action: null };
  const elapsed = sample.now - badSince;
  const [restart, rebuild, relay, end] = THRESHOLDS[trouble];
  const extra = sample.polite ? POLITE_EXTRA_MS : 0;
  const hasFailed = sample.conn === 'failed' && trouble !== 'stall';

  if (step === 0 && (elapsed >= restart || hasFailed)) return { action: 'restartIce', step: 1 };
  if (step === 1 && elapsed >= rebuild + extra) return { action: 'rebuild', step: 2 };
  if (step === 2 && elapsed >= relay + extra) return { action: 'rebuildRelay', step: 3 };
  if (step !== 3 || elapsed < end) return { action: null };
  if (trouble === 'stall' && sample.conn === 'connected')
    return { action: null, trouble: null, step: 0, stallDone: true };
  // Silence is often the first sign of a lost network. Give the network as much time to come back as
  // after any other disconnect.
  if (elapsed < THRESHOLDS.transport[3]) return { action: null };
  return { action: 'giveUp', step: 4 };
}

function getLinkState(
  { state, trouble, step, badSince, poor, stallDone }: LinkHealth,
  now: number,
): LinkState {
  if (step >= 4) return 'failed';
  if (trouble === 'connect') return 'connecting';
  if (trouble === 'stall') return 'reconnecting';
  if (trouble === 'transport') return now - badSince >= RECONNECTING_AFTER ? 'reconnecting' : state;
  return poor || stallDone ? 'poor' : 'connected';
}
