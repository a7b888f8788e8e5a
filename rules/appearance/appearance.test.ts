// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { loadEmoteWheel, saveEmoteWheel } from '#characters/emoteWheel.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { encodeAppearanceCode, parseAppearanceCode } from './appearanceCode.ts';
import { BODY_SLIDERS } from './bodies.ts';
import { DEFAULT_APPEARANCE, normalizeAppearance } from './normalize.ts';
import { randomizeAppearance } from './randomize.ts';

const look = (changes: Partial<CharacterAppearance>) => normalizeAppearance(changes);

// Rows give the raw input and the fields that should differ from the default. Clamping comes
// before rounding, so chest 40.6 gives 40, and halves round up, so sat -2.5 gives -2.
test.each<[string, Record<string, unknown>, Partial<CharacterAppearance>]>([
  ['a look that the family does not have', { family: 'cute', look: 10 }, { family: 'cute', look: 0 }],
  ['the last anime look', { family: 'anime', look: 10 }, { family: 'anime', look: 10 }],
  [
    'any look of a studio body',
    { family: 'studio', look: 5, head: 3 },
    { family: 'studio', look: 0, head: 3 },
  ],
  ['a misspelt family', { family: 'Studio', head: 3, look: 15 }, { family: 'classic', head: 0, look: 15 }],
  ['a position given as text', { top: '2', bottom: 1.5, shoes: -1 }, {}],
  ['numbers out of range', { hue: 200.4, sat: -2.5, height: 150 }, { hue: 180, sat: -2, height: 155 }],
  [
    'values that are not numbers',
    { hue: '90', bright: Number.NaN, height: null, chest: 40.6 },
    { chest: 40 },
  ],
  ['colours', { rim: '#abc', tagColor: '7c6cfe', eyeColor: '#AABBCC' }, { eyeColor: '#AABBCC' }],
  ['the last emote and the last pet', { signature: 8, pet: 8 }, { signature: 8, pet: 8 }],
  ['one emote and one pet too many', { signature: 9, pet: 9, wings: 2 }, {}],
])('normalizes %s', (_what, input, changed) => {
  expect(normalizeAppearance(input)).toEqual({ ...DEFAULT_APPEARANCE, ...changed });
});

// normalizeAppearance repeats these limits as plain numbers, so this test keeps them equal to
// BODY_SLIDERS.
test('proportions have the range and the default of their sliders', () => {
  for (const { key, min, max, default: usual } of BODY_SLIDERS) {
    expect(look({ [key]: -999 })[key]).toBe(min);
    expect(look({ [key]: 999 })[key]).toBe(max);
    expect(DEFAULT_APPEARANCE[key]).toBe(usual);
  }
});

// The limit counts UTF-16 units and drops these emoji whole: after 19 letters the paw would end at
// unit 21, and after 17 the astronaut at 22. A space left at the cut goes too.
test.each([
  ['  Mr\tFluff <3  ', 'MrFluff 3'],
  ['a'.repeat(25), 'a'.repeat(20)],
  [`${'a'.repeat(19)}🐾`, 'a'.repeat(19)],
  [`${'a'.repeat(17)}👩‍🚀`, 'a'.repeat(17)],
  [`${'a'.repeat(19)} b`, 'a'.repeat(19)],
  [7, ''],
])('the pet name %j becomes %j, and stays the same when checked again', (given, name) => {
  const { petName } = normalizeAppearance({ petName: given });
  expect(petName).toBe(name);
  // Look codes normalize the name when encoding and again when parsing, so a second pass must
  // change nothing.
  expect(look({ petName }).petName).toBe(name);
});

// The codes are written out because a round trip alone would still pass if the field order
// changed. Keys are indexes in base 36: hue is at 18, hence i, and height at 37, hence 11.
test.each<[string, Partial<CharacterAppearance>]>([
  ['QRV1.e30', {}],
  ['QRV1.eyJpIjozMH0', { hue: 30 }],
  ['QRV1.eyJhIjoiY3V0ZSIsImIiOjN9', { family: 'cute', look: 3 }],
  ['QRV1.eyI1IjoiZjNkMmJkIn0', { skinColor: '#f3d2bd' }],
  // Contains {"11":180,"a":"studio","l":"ffffff"}: first the keys that are numbers, then the letters in order.
  [
    'QRV1.eyIxMSI6MTgwLCJhIjoic3R1ZGlvIiwibCI6ImZmZmZmZiJ9',
    { rim: '#ffffff', family: 'studio', height: 180 },
  ],
])('encodes and parses the look code %s', (code, changes) => {
  expect(encodeAppearanceCode(look(changes))).toBe(code);
  expect(parseAppearanceCode(` ${code} `)).toEqual(look(changes));
});

// The first name has characters that btoa refuses unless they are escaped. The second is six hex
// digits, and would gain a # if it were treated as a colour.
test.each(['Ёжик 🦔 ü', 'Facade'])('a look code keeps the pet name %s', petName => {
  const named = look({ petName });
  expect(parseAppearanceCode(encodeAppearanceCode(named))).toEqual(named);
});

/**
 * Leaves + and / unchanged, which the parser refuses, so it only suits JSON whose base64 has
 * neither.
 */
const codeOf = (json: string) => `QRV1.${btoa(json).replace(/=+$/, '')}`;

test('ignores unknown fields in a look code', () => {
  // As indexes, zz is 1295 and -1 is negative, so neither names a field. A colour may keep its #,
  // three digits become the default, and A counts as a.
  expect(parseAppearanceCode(codeOf('{"zz":1,"-1":2,"5":"#ffffff","6":"fff","A":"cute"}'))).toEqual(
    look({ skinColor: '#ffffff', family: 'cute' }),
  );
});

// The first row fails at the pattern or in atob, the second because the JSON is broken or isn't an
// object.
test.each([
  ['', 'qrv1.e30', 'QRV1.', 'QRV1.e30=', 'QRV1.e+0', 'QRV1.e', `QRV1.${'a'.repeat(2001)}`],
  ['[]', '5', 'null', '{"a"'].map(codeOf),
])('rejects texts that are not look codes', (...texts) => {
  for (const text of texts) expect(parseAppearanceCode(text), text).toBeNull();
});

test('"Surprise me" always picks another look, but keeps pets, tags and proportions', () => {
  const kept = { pet: 2, petName: 'Rex', tagStyle: 3, height: 190, aura: 4 };
  for (let n = 0; n < 100; n += 1) {
    // Repeated because the draw is random: among eight cute looks, 3 would soon turn up if it
    // weren't skipped.
    expect(randomizeAppearance(look({ family: 'cute', look: 3 })).look).not.toBe(3);
    expect(randomizeAppearance(look({ family: 'studio', ...kept }))).toMatchObject({
      family: 'studio',
      ...kept,
    });
  }
});

test('the emote menu has at most six emotes, drops unknown ones, and has the usual six if none are left', () => {
  const usual = loadEmoteWheel();
  expect(usual).toHaveLength(6);
  // The repeated dance counts once, and fly and 3 are dropped as unknown.
  localStorage.setItem('quorvel.emoteWheel', '["dance","dance","fly",3]');
  expect(loadEmoteWheel()).toEqual(['dance']);
  for (const unusable of ['[]', '{}', '[']) {
    localStorage.setItem('quorvel.emoteWheel', unusable);
    expect(loadEmoteWheel()).toEqual(usual);
  }
  // Seven emotes go in, and the first six come back in order.
  saveEmoteWheel(['spin', 'wave', 'yes', 'no', 'jump', 'cheer', 'dance']);
  expect(loadEmoteWheel()).toEqual(['spin', 'wave', 'yes', 'no', 'jump', 'cheer']);
});
