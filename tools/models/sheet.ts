import { drawPage } from '../pictures/drawPage.ts';
import type { Sheet } from './sheetPage.ts';

/**
 * Draws models from their files into one picture.
 * `npx tsx tools/models/sheet.ts out.png characters/masculine-punk pets/cat still size=1.8`
 * `still` leaves out the clips, `moving` shows them step by step. `sitting` and `blinking` change the pose. `size` is the
 * height that a picture shows, in metres; `turn` is the angle from which clips are shown, in radians.
 */
const [picture = 'models.png', ...words] = process.argv.slice(2);
const option = (name: string) => words.find(word => word.startsWith(`${name}=`))?.slice(name.length + 1);
const size = option('size');
const sheet: Sheet = {
  files: words.filter(word => word.includes('/')),
  clips: words.includes('still') ? 'none' : words.includes('moving') ? 'step by step' : 'two moments',
  sitting: words.includes('sitting'),
  blinking: words.includes('blinking'),
  turn: Number(option('turn') ?? -1.2),
  ...(size && { size: Number(size) }),
};
const script = `import { drawModels } from '/tools/models/sheetPage.ts';
  await drawModels(${JSON.stringify(sheet)});`;
await drawPage({ picture, script, width: 1600 });
