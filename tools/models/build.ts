import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { CLASSIC } from './classic.ts';
import { classicModel, studioModel } from './files.ts';
import { toGlb } from './glb.ts';
import { studioFemale, studioMale } from './studio.ts';

/** Writes the people and pets that the client loads: `npx tsx tools/models/build.ts [part of a name]`. */
const folder = resolve(import.meta.dirname, '../../assets/lounge');
const wanted = process.argv[2] ?? '';

const FILES = [
  { within: 'characters', figures: CLASSIC, toModel: classicModel },
  { within: 'characters/avatars', figures: [studioMale, studioFemale], toModel: studioModel },
];
for (const { within, figures, toModel } of FILES)
  for (const make of figures) {
    const figure = make();
    if (!figure.name.includes(wanted)) continue;
    const file = resolve(folder, within, `${figure.name}.glb`);
    const bytes = toGlb(toModel(figure));
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, bytes);
    console.log(`${figure.name}: ${Math.round(bytes.length / 1000)} kB`);
  }
