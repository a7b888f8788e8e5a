import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { CLASSIC } from './classic.ts';
import { CUTE } from './cute.ts';
import { classicModel, lookModel, petModel, studioModel } from './files.ts';
import { type Model, toGlb } from './glb.ts';
import { PETS } from './pets.ts';
import { studioFemale, studioMale } from './studio.ts';
import { STYLISH } from './stylish.ts';

/** Writes the people and pets that the client loads: `npx tsx tools/models/build.ts [part of a name]`. */
const folder = resolve(import.meta.dirname, '../../assets/lounge');
const wanted = process.argv[2] ?? '';

function write(name: string, model: () => Model) {
  if (!name.includes(wanted)) return;
  const file = resolve(folder, `${name}.glb`);
  const bytes = toGlb(model());
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, bytes);
  console.log(`${name}: ${Math.round(bytes.length / 1000)} kB`);
}

for (const figure of CLASSIC.map(make => make()))
  write(`characters/${figure.name}`, () => classicModel(figure));
for (const figure of [studioMale(), studioFemale()])
  write(`characters/avatars/${figure.name}`, () => studioModel(figure));
for (const figure of [...CUTE, ...STYLISH].map(make => make()))
  write(`characters/avatars/${figure.name}`, () => lookModel(figure));
for (const pet of PETS.map(make => make())) write(`pets/${pet.figure.name}`, () => petModel(pet));
