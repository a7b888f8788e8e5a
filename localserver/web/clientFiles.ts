import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';
import { getFileType } from '#rules/fileTypes.ts';
import { securityHeaders } from '#rules/pageSecurity.ts';
import { Refusal } from '../checks.ts';

/** File types that become much smaller when compressed. */
const COMPRESSED = ['.html', '.js', '.css', '.json', '.webmanifest', '.svg', '.glb'];

const compress = promisify(brotliCompress);
const QUALITY = { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } };

/** By path and version. Compressing models takes a while. */
const compressed = new Map<string, Promise<Buffer>>();

export async function serveClient(dir: string, request: IncomingMessage, response: ServerResponse, url: URL) {
  // A path that was normalized from its root can't leave the folder.
  const path = join(dir, normalize(decodeURIComponent(url.pathname === '/' ? '/index.html' : url.pathname)));
  const kind = extname(path);
  const file = await stat(path).catch(() => undefined);
  if (!file?.isFile()) throw new Refusal(404, 'There is nothing at this address.');

  for (const [name, value] of Object.entries(securityHeaders())) response.setHeader(name, value);
  response.setHeader('Content-Type', getFileType(path));
  // The build adds a fingerprint to the names of files in `assets`, so the content behind a name never changes.
  const isForever = url.pathname.startsWith('/assets/');
  response.setHeader('Cache-Control', isForever ? 'public, max-age=31536000, immutable' : 'no-cache');
  const version = `"${file.size.toString(36)}-${file.mtimeMs.toString(36)}"`;
  response.setHeader('ETag', version);
  if (request.headers['if-none-match'] === version) {
    response.writeHead(304).end();
  } else if (COMPRESSED.includes(kind) && request.headers['accept-encoding']?.includes('br')) {
    const key = path + version;
    const small = compressed.get(key) ?? readFile(path).then(bytes => compress(bytes, QUALITY));
    compressed.set(key, small);
    response.setHeader('Content-Encoding', 'br');
    response.end(await small);
  } else {
    response.end(await readFile(path));
  }
}
