/*
 * Builds the listed people and pets and saves those whose name matches the command line, each as
 * its own GLB file. The work starts as soon as the module is loaded, because the loops at the end
 * are top-level code. Each loop calls the functions of its lists, then hands `write` a file name
 * and a function that turns the finished character into a model. The list therefore decides both
 * the folder and the kind of model.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { toGlb } from './file/glb.ts';
import type { Model } from './file/model.ts';
import { classicModel, petModel, studioModel, stylizedModel } from './file/models.ts';
import { anna } from './people/anime/anna.ts';
import { blob } from './people/anime/blob.ts';
import { crowley } from './people/anime/crowley.ts';
import { cursedAmy } from './people/anime/cursedAmy.ts';
import { cyberpal } from './people/anime/cyberpal.ts';
import { kate } from './people/anime/kate.ts';
import { ladyKoi } from './people/anime/ladyKoi.ts';
import { shiro } from './people/anime/shiro.ts';
import { sportTv } from './people/anime/sportTv.ts';
import { stitchWitch } from './people/anime/stitchWitch.ts';
import { urbanTv } from './people/anime/urbanTv.ts';
import { feminineCasual } from './people/classic/feminineCasual.ts';
import { feminineFormal } from './people/classic/feminineFormal.ts';
import { femininePunk } from './people/classic/femininePunk.ts';
import { masculineCasual2 } from './people/classic/masculineCasual2.ts';
import { masculineCasualHoodie } from './people/classic/masculineCasualHoodie.ts';
import { masculinePunk } from './people/classic/masculinePunk.ts';
import { ajoMajo } from './people/cute/ajoMajo.ts';
import { dinoKid } from './people/cute/dinoKid.ts';
import { frogEnjoyer } from './people/cute/frogEnjoyer.ts';
import { juanita } from './people/cute/juanita.ts';
import { leafBoy } from './people/cute/leafBoy.ts';
import { meganTheFox } from './people/cute/meganTheFox.ts';
import { mrSquirrel } from './people/cute/mrSquirrel.ts';
import { twoTails } from './people/cute/twoTails.ts';
import { studioFemale } from './people/studio/studioFemale.ts';
import { studioMale } from './people/studio/studioMale.ts';
import { cat } from './pets/cat.ts';
import { dog } from './pets/dog.ts';
import { fox } from './pets/fox.ts';
import { rabbit } from './pets/rabbit.ts';

const CLASSIC = [
  masculineCasual2,
  masculineCasualHoodie,
  masculinePunk,
  feminineCasual,
  femininePunk,
  feminineFormal,
];
const STUDIO = [studioMale, studioFemale];
const CUTE = [leafBoy, juanita, frogEnjoyer, twoTails, meganTheFox, ajoMajo, mrSquirrel, dinoKid];
const ANIME = [cyberpal, blob, shiro, kate, cursedAmy, stitchWitch, sportTv, urbanTv, anna, crowley, ladyKoi];
const PETS = [cat, dog, rabbit, fox];

/**
 * Writes the people and pets that the client loads.
 * `npx tsx tools/models/build.ts [part of a name] [folder]`
 */
const [namePart = '', folder = resolve(import.meta.dirname, '../../assets/lounge')] = process.argv.slice(2);

function write(name: string, createModel: () => Model) {
  // The name includes its folder, so `pets/` selects all pets. Upper and lower case must match.
  if (!name.includes(namePart)) return;
  const file = resolve(folder, `${name}.glb`);
  // The conversion runs before the disk is touched. If it throws, no folder is created and an
  // existing file stays as it was.
  const bytes = toGlb(createModel());
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, bytes);
  console.log(`${name}: ${Math.round(bytes.length / 1000)} kB`);
}

// The file name comes from the finished character, so a whole list is built before its first file
// is written, even if the filter matches a single name. Only the conversion to a model waits for
// the filter.
for (const character of CLASSIC.map(make => make()))
  write(`characters/${character.name}`, () => classicModel(character));
// These files share a folder with those of CUTE and ANIME. A name used twice would make the later
// file replace the earlier one.
for (const character of STUDIO.map(make => make()))
  write(`characters/avatars/${character.name}`, () => studioModel(character));
for (const character of [...CUTE, ...ANIME].map(make => make()))
  write(`characters/avatars/${character.name}`, () => stylizedModel(character));
// A pet is more than its character: the name is read one level deeper, and petModel receives the
// whole pet.
for (const pet of PETS.map(make => make())) write(`pets/${pet.character.name}`, () => petModel(pet));
