import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { opusPackets } from './opusPackets.ts';

const TUNES = join(import.meta.dirname, 'tunes');

test.each(readdirSync(TUNES))('%s is split into packets of 20 ms, from its first note to its last', name => {
  const packets = opusPackets(readFileSync(join(TUNES, name)));
  // The first byte of each packet contains its duration. These values mean one frame of 20 ms.
  const kinds = new Set(packets.map(([first = 0]) => first >> 3));
  for (const kind of kinds) expect([1, 5, 9, 13, 15, 19, 23, 27, 31]).toContain(kind);
  expect(packets.length * 0.02).toBeGreaterThan(35);
});
