import { showroom } from '../../localserver/demoData/dens/showroom.ts';
import { DEN_PRESETS } from '../../rules/den/presets.ts';
import { drawPage } from '../drawPage.ts';

/**
 * Photographs whole dens, and says how long they take to build and what they leave behind:
 * `npx tsx tools/den/room.ts out.png readingNook showroom room window above hour=22 view=sea weather=snow music open size=900`
 * Words are presets, `showroom`, and places to look from; other fields of the den are given as JSON after `den=`.
 */
const [picture = 'den.png', ...words] = process.argv.slice(2);
const dens: Record<string, object> = { showroom };
for (const [id, { data }] of Object.entries(DEN_PRESETS)) dens[id] = data;
const looks = ['room', 'back', 'corner', 'window', 'above'];
const options = Object.fromEntries(
  words
    .filter(word => word.includes('='))
    .map(word => [word.slice(0, word.indexOf('=')), word.slice(word.indexOf('=') + 1)]),
);
const { hour = '15', view, weather, size = '700', den = '{}', ...rest } = options;
const change = { ...(view && { view }), ...(weather && { weather }), ...JSON.parse(den) };
const chosen = words.filter(word => word in dens);
const sheet = {
  dens: (chosen.length > 0 ? chosen : ['readingNook']).map(name => ({
    name,
    layout: { ...dens[name], ...change },
  })),
  looks: words.filter(word => looks.includes(word)),
  hour: Number(hour),
  size: Number(size),
  music: words.includes('music'),
  open: words.includes('open'),
  rebuilds: Number(rest.rebuilds ?? 1),
  ...(rest.from && {
    from: rest.from.split(',').map(Number),
    to: (rest.to ?? '0,1,0').split(',').map(Number),
  }),
};
const script = `import { drawDens } from '/tools/den/roomPage.ts';
  await drawDens(${JSON.stringify(sheet)});`;
await drawPage({ picture, script, width: 2 * sheet.size });
