import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';
import { typeOfFile } from '#rules/fileTypes.ts';
import { securityHeaders } from '#rules/pageSecurity.ts';
import { Refusal } from '../checks.ts';

const TEXTS = ['.html', '.js', '.css', '.json', '.webmanifest', '.svg'];

const compress = promisify(brotliCompress);
const QUALITY = { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } };

/** Serves the built client. */
export async function serveClient(dir: string, request: IncomingMessage, response: ServerResponse, url: URL) {
  // A path that was normalised from its root cannot climb out of the folder.
  const path = join(dir, normalize(decodeURIComponent(url.pathname === '/' ? '/index.html' : url.pathname)));
  const kind = extname(path);
  const bytes = await readFile(path).catch(() => undefined);
  if (!bytes) throw new Refusal(404, 'There is nothing at this address.');

  for (const [name, value] of Object.entries(securityHeaders())) response.setHeader(name, value);
  response.setHeader('Content-Type', typeOfFile(path));
  // The build puts a fingerprint into the names of what lies in `assets`.
  const isForever = url.pathname.startsWith('/assets/');
  response.setHeader('Cache-Control', isForever ? 'public, max-age=31536000, immutable' : 'no-cache');
  if (TEXTS.includes(kind) && request.headers['accept-encoding']?.includes('br')) {
    response.setHeader('Content-Encoding', 'br');
    response.end(await compress(bytes, QUALITY));
  } else {
    response.end(bytes);
  }
}
