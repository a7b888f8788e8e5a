import { createHmac } from 'node:crypto';

const STEP_MS = 30_000;
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

/** Authenticator apps expect their keys in base 32. */
export function base32(bytes: Uint8Array): string {
  const bits = [...bytes].map(byte => byte.toString(2).padStart(8, '0')).join('');
  const fives = bits.match(/.{1,5}/g) ?? [];
  return fives.map(five => ALPHABET[Number.parseInt(five.padEnd(5, '0'), 2)]).join('');
}

export function totpCode(key: Uint8Array, time: number): string {
  const step = Buffer.alloc(8);
  step.writeBigUInt64BE(BigInt(Math.floor(time / STEP_MS)));
  const digest = createHmac('sha1', key).update(step).digest();
  const offset = (digest.at(-1) ?? 0) & 15;
  return String((digest.readUInt32BE(offset) & 0x7fffffff) % 1_000_000).padStart(6, '0');
}

/** Apps show codes in groups, and some people type the spaces too. */
export const withoutBlanks = (code: string) => code.replace(/\s/g, '');

/** Returns the time step that a code belongs to, if it is correct. Clocks can be one step apart. */
export function findTimeStep(key: Uint8Array, code: string, now = Date.now()): number | undefined {
  const given = withoutBlanks(code);
  const shift = [0, -STEP_MS, STEP_MS].find(one => totpCode(key, now + one) === given);
  return shift === undefined ? undefined : Math.floor((now + shift) / STEP_MS);
}

/** Returns the first code that wasn't used yet, and the time from which it is accepted. */
export function nextCode(key: Uint8Array, usedStep: number) {
  const step = Math.max(Math.floor(Date.now() / STEP_MS), usedStep + 1);
  return { code: totpCode(key, step * STEP_MS), from: (step - 1) * STEP_MS };
}
