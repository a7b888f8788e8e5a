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

/** Clocks may be a step apart. */
export function isTotpCode(key: Uint8Array, code: string, now = Date.now()): boolean {
  return [-STEP_MS, 0, STEP_MS].some(shift => totpCode(key, now + shift) === code);
}
