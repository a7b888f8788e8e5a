/*
 * Generates the room assets in three passes and writes them below one folder, limited to names
 * that contain the optional argument. Furniture is converted straight to GLB, and sounds go
 * through a WAV file to `oggenc`. Surfaces are painted here as raw RGB, but a browser page encodes
 * them as JPEG.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { createWavFile } from '../../rules/wavFile.ts';
import { launchChromium } from '../chromium.ts';
import { toGlb } from '../models/file/glb.ts';
import { FURNITURE } from './furniture.ts';
import { SAMPLE_RATE, SOUNDS } from './sounds.ts';
import { paintSurface, SURFACES } from './surfaces.ts';

/**
 * Creates the furniture, sounds and surfaces that the 3D rooms load:
 * `npx tsx tools/rooms/build.ts [part of a name]`
 * The sounds need `oggenc` (vorbis-tools).
 */
const folder = resolve(import.meta.dirname, '../../assets/lounge');
const wanted = process.argv[2] ?? '';
/**
 * Furniture and sounds are matched with their folder, so `audio/` selects all the sounds. Surfaces
 * are matched by their bare name.
 */
const isWanted = (name: string) => name.includes(wanted);

function write(name: string, bytes: Uint8Array): void {
  const file = resolve(folder, name);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, bytes);
  console.log(`${name}: ${Math.ceil(bytes.length / 1000)} kB`);
}

for (const [name, make] of Object.entries(FURNITURE))
  if (isWanted(`furniture/${name}`)) write(`furniture/${name}.glb`, toGlb(make()));

// Skips unwanted sounds inside the loop instead of filtering first, so `serial` stays the position
// in the full list. A partial build thus gives a sound the same serial number as a full one.
// Reordering `SOUNDS` changes the numbers.
SOUNDS.forEach(([name, make], serial) => {
  if (!isWanted(`audio/${name}`)) return;
  const input = createWavFile(make(), SAMPLE_RATE);
  // Fixed serial numbers, so that the same sound always gives the same file.
  const encode = ['--quiet', '--quality=4', `--serial=${serial + 1}`, '--output=-', '-'];
  write(`audio/${name}.ogg`, execFileSync('oggenc', encode, { input, maxBuffer: 2 ** 26 }));
});

const surfaces = Object.entries(SURFACES).filter(([name]) => isWanted(name));
// The browser is started only when a surface has to be encoded.
if (surfaces.length > 0) {
  const browser = await launchChromium();
  const page = await browser.newPage();
  for (const [name, surface] of surfaces) {
    const { size, pictures } = paintSurface(surface);
    for (const [kind, colors] of Object.entries(pictures)) {
      // Arguments and results cross into the page as serialized values, so the bytes travel as
      // base64 in both directions.
      const jpeg = await page.evaluate(
        async ({ side, data }) => {
          const context = new OffscreenCanvas(side, side).getContext('2d');
          if (!context) throw new Error('No canvas.');
          const bytes = Uint8Array.from(atob(data), letter => letter.charCodeAt(0));
          const image = context.createImageData(side, side);
          // Expands three bytes per pixel to four, with full opacity. Pixel 2 reads bytes 6 to 8
          // and fills 8 to 11.
          for (let at = 0; at < side * side; at++)
            image.data.set([bytes[at * 3] ?? 0, bytes[at * 3 + 1] ?? 0, bytes[at * 3 + 2] ?? 0, 255], at * 4);
          context.putImageData(image, 0, 0);
          const file = await context.canvas.convertToBlob({ type: 'image/jpeg', quality: 0.82 });
          const encoded = new Uint8Array(await file.arrayBuffer());
          return btoa(Array.from(encoded, byte => String.fromCharCode(byte)).join(''));
        },
        { side: size, data: Buffer.from(colors).toString('base64') },
      );
      write(`${name}-${kind}.jpg`, Buffer.from(jpeg, 'base64'));
    }
  }
  await browser.close();
}
