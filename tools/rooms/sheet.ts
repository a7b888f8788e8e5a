import { LOUNGE_SEAT_RING } from '../../rules/rooms/lounge.ts';
import { ROOM_LAYOUTS } from '../../rules/rooms/themes.ts';
import { drawPage } from '../pictures/drawPage.ts';
import type { Sheet, Shot } from './sheetPage.ts';

/**
 * Draws a room and prints what it costs:
 * `npx tsx tools/rooms/sheet.ts out.png Campfire above door eyes=0,12 seat=3 from=0,2,8/0,1,0 people=0..3 games=2 quality=low seconds=4`
 * `eyes` is the view from a seat, `seat` looks over that person's shoulder, and `eyes=all` draws all seats.
 */
const [picture = 'room.png', theme = 'Lounge', ...words] = process.argv.slice(2);
const seats = ROOM_LAYOUTS[theme as keyof typeof ROOM_LAYOUTS]?.seats ?? LOUNGE_SEAT_RING;

function readSeats(text: string): number[] {
  if (text === 'all') return seats.map((_, seat) => seat);
  return text.split(',').flatMap(part => {
    const [from = 0, to = from] = part.split('..').map(Number);
    return Array.from({ length: to - from + 1 }, (_, at) => from + at);
  });
}

const shots: Shot[] = [];
const options = { quality: 'high', people: [] as number[], games: 0, seconds: 0, width: 720 };
for (const word of words) {
  const [name = '', value = ''] = word.split('=');
  if (name === 'above' || name === 'door') shots.push({ kind: name });
  else if (name === 'eyes' || name === 'seat')
    for (const seat of readSeats(value)) shots.push({ kind: name, seat });
  else if (name === 'from') {
    const [position = [], target = []] = value.split('/').map(point => point.split(',').map(Number));
    shots.push({ kind: 'from', position, target });
  } else if (name === 'people') options.people = readSeats(value);
  else if (name === 'quality') options.quality = value;
  else if (name === 'seconds' || name === 'width' || name === 'games') options[name] = Number(value);
  else throw new Error(`${word} is unknown.`);
}
const sheet = { theme, shots, ...options } as Sheet;
const script = `import { drawRoom } from '/tools/rooms/sheetPage.ts';
  await drawRoom(${JSON.stringify(sheet)});`;
const columns = Math.min(shots.length, shots.length > 10 ? 6 : 2);
await drawPage({ picture, script, width: columns * options.width });
