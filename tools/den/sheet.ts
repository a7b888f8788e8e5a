import { DEN_CATALOG } from '../../rules/den/furniture/catalog.ts';
import { drawPage } from '../pictures/drawPage.ts';

/**
 * Draws furniture from the front and at an angle, in the den's light:
 * `npx tsx tools/den/sheet.ts out.png sofa bed Lighting 'rugRect:{"variant":"shag"}' night music seconds=4 size=400`
 * Furniture is given by type, by group of the catalogue, or as `all`, with fields of the item after a colon.
 */
const [picture = 'furniture.png', ...words] = process.argv.slice(2);
const items: object[] = [];
let seconds = 0;
let size = 235;
for (const word of words) {
  const [name = '', ...fields] = word.split(':');
  if (word.startsWith('seconds=')) seconds = Number(word.slice(8));
  else if (word.startsWith('size=')) size = Number(word.slice(5));
  else if (word !== 'night' && word !== 'music')
    for (const [type, { group }] of Object.entries(DEN_CATALOG))
      if (name === type || name === group || name === 'all')
        items.push({ type, x: 0, z: 0, rot: 0, ...JSON.parse(fields.join(':') || '{}') });
}
const sheet = { items, seconds, size, night: words.includes('night'), music: words.includes('music') };
const script = `import { drawFurniture } from '/tools/den/sheetPage.ts';
  await drawFurniture(${JSON.stringify(sheet)});`;
await drawPage({ picture, script, width: 1440 });
