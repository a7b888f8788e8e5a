import { createHmac } from 'node:crypto';

const STEP_MS = 30_000;
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

/** Authenticator apps take their keys in base 32. */
export function base32(bytes: Uint8Array): string {
  const bits = [...bytes].map(byte => byte.toString(2).padStart(8, '0')).join('');
  const fives = bits.match(/.{1,5}/g) ?? [];
  return fives.map(five => ALPHABET[Number.parseInt(five.padEnd(5, '0'), 2)]).join('');
}

/** The six digits that an authenticator app shows for this key at that time. */
export function totpCode(key: Uint8Array, time: number): string {
  const step = Buffer.alloc(8);
  step.writeBigUInt64BE(BigInt(Math.floor(time / STEP_MS)));
  const digest = createHmac('sha1', key).update(step).digest();
  const offset = (digest.at(-1) ?? 0) & 15;
  return String((digest.readUInt32BE(offset) & 0x7fffffff) % 1_000_000).padStart(6, '0');
}

/** Apps show codes in groups, and some people type them so. */
export const withoutBlanks = (code: string) => code.replace(/\s/g, '');

/** The time step that this code belongs to, if it is right. Clocks may be a step apart. */
export function stepOfCode(key: Uint8Array, code: string, now = Date.now()): number | undefined {
  const given = withoutBlanks(code);
  const shift = [0, -STEP_MS, STEP_MS].find(one => totpCode(key, now + one) === given);
  return shift === undefined ? undefined : Math.floor((now + shift) / STEP_MS);
}

/** The first code that was not used yet, and from when on it is taken. */
export function nextCode(key: Uint8Array, usedStep: number, now = Date.now()) {
  const step = Math.max(Math.floor(now / STEP_MS), usedStep + 1);
  return { code: totpCode(key, step * STEP_MS), from: (step - 1) * STEP_MS };
}
