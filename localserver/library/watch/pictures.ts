import { existsSync, readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { basename, join } from 'node:path';
import { typeOfFile } from '#rules/fileTypes.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import { drawPoster } from './drawPoster.ts';

/** Stands in for the catalogue's picture host: what is not in the folder is drawn. */
export const WATCH_PICTURES = '/watch/pictures/';

const FOLDER = join(import.meta.dirname, '../../demoData/watch/art');

export function serveWatchPicture(database: Database, response: ServerResponse, { pathname }: URL): void {
  const name = basename(pathname);
  const path = join(FOLDER, name);
  const [, key = ''] = /^(\w+-\d+)\.svg$/.exec(name) ?? [];
  const title = database.watchCatalog?.get(key.replace('-', ':'));
  if (!title && !(name.endsWith('.webp') && existsSync(path))) {
    throw new Refusal(404, 'That picture does not exist.');
  }
  response.setHeader('Cache-Control', 'public, max-age=86400');
  response.setHeader('Content-Type', typeOfFile(name));
  response.end(title ? drawPoster(title) : readFileSync(path));
}

/** Pictures are stored by their path, and sent with their whole address. */
export const pictureAddress = ({ origin }: Database, path: string | null): string | null =>
  path && new URL(path, origin).href;
