import { readdirSync, readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { basename, join } from 'node:path';
import { getFileType } from '#rules/fileTypes.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { escapeText, titleLines } from './svgText.ts';

/**
 * Serves the game store's pictures and trailers, and the logos of the public media library, in place of their real hosts.
 * Pictures without a file are drawn.
 */
const PICTURE = /^\/steam\/apps\/(\d+)\/(\w+)(?:\.(\d+)x\d+)?\.jpg$/;
const TRAILERS = '/steam/trailers/';
const LOGOS = '/wiki/Special:FilePath/';

const GAMES = join(import.meta.dirname, '../demoData/games');
export const STORE_PICTURES = join(GAMES, 'pictures');

export const isGamePictureAddress = ({ pathname }: URL): boolean =>
  PICTURE.test(pathname) || pathname.startsWith(TRAILERS) || pathname.startsWith(LOGOS);

export function answerGamePicture({ games }: Database, response: ServerResponse, { pathname }: URL): void {
  if (pathname.startsWith(TRAILERS)) {
    sendFile(response, join(GAMES, 'trailer'), basename(pathname));
    return;
  }
  if (pathname.startsWith(LOGOS)) {
    sendDrawing(response, drawLogo(decodeURIComponent(basename(pathname))));
    return;
  }
  const [, appId, picture = '', width] = PICTURE.exec(pathname) ?? [];
  const game = [...games.values()].find(one => one.appId === Number(appId));
  const file = [game?.slug, picture !== 'header' && picture, Number(width) > 600 && 'large'];
  const name = `${file.filter(Boolean).join('-')}.webp`;
  if (readdirSync(STORE_PICTURES).includes(name)) sendFile(response, STORE_PICTURES, name);
  // Some screenshots have no large version, as in the real store.
  else if (readdirSync(STORE_PICTURES).includes(name.replace('-large', '')))
    throw new Refusal(404, 'No such picture.');
  else sendDrawing(response, drawScene(Number(appId), picture, game?.name));
}

function sendFile(response: ServerResponse, folder: string, name: string) {
  if (!readdirSync(folder).includes(name)) throw new Refusal(404, 'No such file.');
  response.setHeader('Content-Type', getFileType(name));
  response.end(readFileSync(join(folder, name)));
}

function sendDrawing(response: ServerResponse, drawing: string) {
  response.setHeader('Content-Type', 'image/svg+xml');
  response.end(drawing);
}

/** Draws hills under an evening sky, in the game's own colours. The header picture includes the game's name. */
function drawScene(appId: number, picture: string, title = ''): string {
  const hue = 200 + ((appId * 67) % 190);
  const shot = Number(picture) || 0;
  const sun = 90 + ((appId * 31 + shot * 83) % 280);
  const hill = (y: number, bend: number, lightness: number) =>
    `<path fill="hsl(${hue + bend} 42% ${lightness}%)" d="M0 ${y} Q${80 + shot * 60} ${y - 60 - bend} 230 ${y} T460 ${y - 20} V260 H0Z"/>`;
  const texts = picture === 'header' ? titleLines(title, 12) : [];
  const text = texts.map(
    (line, index) =>
      `<text x="24" y="${62 + index * 36}" font-family="Georgia, serif" font-size="34" font-weight="700" fill="#fff6ec">${escapeText(line)}</text>`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 460 ${picture === 'header' ? 215 : 259}">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue} 48% 30%)"/><stop offset="1" stop-color="hsl(${hue + 50} 70% 68%)"/></linearGradient>
<path fill="url(#sky)" d="M0 0H460V260H0Z"/><circle cx="${sun}" cy="120" r="34" fill="#ffe2a8"/>
${hill(170, 14, 42)}${hill(205, -10, 27)}${text.join('')}</svg>`;
}

function drawLogo(file: string): string {
  const hue = (file.length * 53) % 360;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><rect width="64" height="64" rx="18" fill="hsl(${hue} 60% 60%)"/><text x="32" y="44" text-anchor="middle" font-family="Georgia, serif" font-size="36" font-weight="700" fill="#fff6ec">${escapeText(file.slice(0, 1))}</text></svg>`;
}
