import { existsSync, readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { basename, join } from 'node:path';
import { getFileType } from '#rules/fileTypes.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import { drawPoster } from './drawPoster.ts';
import { drawLogo, SERVICES } from './services.ts';

/** Replaces the catalog's picture host. Pictures that aren't in the folder are drawn. */
export const WATCH_PICTURES = '/watch/pictures/';

const FOLDER = join(import.meta.dirname, '../../demoData/watch/art');

/** Draws a poster or a logo, based on the file name. */
function draw({ watchCatalog }: Database, name: string): string | undefined {
  const [, kind, id] = /^(\w+)-(\d+)\.svg$/.exec(name) ?? [];
  const service = kind === 'service' && SERVICES[Number(id)];
  if (service) return drawLogo(service);
  const title = watchCatalog?.get(`${kind}:${id}`);
  return title && drawPoster(title);
}

export function serveWatchPicture(database: Database, response: ServerResponse, { pathname }: URL): void {
  const name = basename(pathname);
  const path = join(FOLDER, name);
  const picture = draw(database, name) ?? (existsSync(path) && readFileSync(path));
  if (!picture) throw new Refusal(404, 'That picture does not exist.');
  response.setHeader('Cache-Control', 'public, max-age=86400');
  response.setHeader('Content-Type', getFileType(name));
  response.end(picture);
}

/** Pictures are stored by path and sent with their full address. */
export const getPictureAddress = ({ origin }: Database, path: string | null): string | null =>
  path && new URL(path, origin).href;
