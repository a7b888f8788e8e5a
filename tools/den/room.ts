import type { DenLayout } from '../../contract/places/denLayout.ts';
import { createMayasDen } from '../../localserver/demoData/dens/mayasDen.ts';
import { showroom } from '../../localserver/demoData/dens/showroom.ts';
import { DEN_PRESETS } from '../../rules/den/presets.ts';
import { drawPage } from '../pictures/drawPage.ts';

/**
 * Draws whole dens, and prints how long they take to build and draw and what they leave in memory:
 * `npx tsx tools/den/room.ts out.png readingNook 'showroom:{"view":"sea"}' room window above hour=22 music open size=900`
 * Dens are presets, `maya` or `showroom`, with fields of the layout after a colon. Views are names from the list below, or
 * `from=x,y,z to=x,y,z`. More options: `music`, `open` (doors), `rebuilds=20`, `people=4`.
 */
const [picture = 'den.png', ...words] = process.argv.slice(2);
const LOOKS = ['room', 'back', 'corner', 'window', 'above'];
const known: Readonly<Record<string, DenLayout>> = {
  showroom,
  maya: createMayasDen([], []),
  ...Object.fromEntries(Object.entries(DEN_PRESETS).map(([id, { data }]) => [id, data])),
};

const dens = words.flatMap(word => {
  const [name = '', ...fields] = word.split(':');
  const layout = known[name];
  return layout ? [{ name: word, layout: { ...layout, ...JSON.parse(fields.join(':') || '{}') } }] : [];
});
const option = (name: string) => words.find(word => word.startsWith(`${name}=`))?.slice(name.length + 1);
const place = (name: string) => option(name)?.split(',').map(Number);
const sheet = {
  dens: dens.length > 0 ? dens : [{ name: 'readingNook', layout: known.readingNook }],
  looks: words.filter(word => LOOKS.includes(word)),
  hour: Number(option('hour') ?? 15),
  size: Number(option('size') ?? 700),
  rebuilds: Number(option('rebuilds') ?? 1),
  people: Number(option('people') ?? 0),
  music: words.includes('music'),
  open: words.includes('open'),
  from: place('from'),
  to: place('to'),
};
const script = `import { drawDens } from '/tools/den/roomPage.ts';
  await drawDens(${JSON.stringify(sheet)});`;
await drawPage({ picture, script, width: 2 * sheet.size });
