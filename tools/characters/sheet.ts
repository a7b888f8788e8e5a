import { drawPage } from '../pictures/drawPage.ts';
import { readSheet } from './readSheet.ts';

/**
 * Draws characters as the client shows them:
 * `npx tsx tools/characters/sheet.ts out.png classic studio:2 headItem=1..15 closer=2.5`
 * All options are in readSheet.ts.
 */
const [picture = 'characters.png', ...words] = process.argv.slice(2);
const script = `import { drawSheet } from '/tools/characters/sheetPage.ts';
  await drawSheet(${JSON.stringify(readSheet(words))});`;
await drawPage({ picture, script, width: 1560 });
