import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { isWithheld } from '../installation/record/uploads.ts';
import type { StoredFile } from './stored.ts';

/** File types that browsers show themselves. Everything else can only be downloaded, so that no upload runs as a page. */
const VIEWABLE_TYPES =
  /^(image\/(png|jpeg|gif|webp|avif|bmp)|(audio|video)\/[\w.+-]+|application\/pdf|text\/plain)$/;

/** Makes browsers use the file's original name, whatever characters it contains. */
function createInlineHeader(name: string): string {
  // Replaces lone surrogates, which can't be encoded.
  const encoded = encodeURIComponent(Buffer.from(name).toString()).replace(
    /['()*]/g,
    sign => `%${sign.charCodeAt(0).toString(16)}`,
  );
  return `inline; filename*=UTF-8''${encoded}`;
}

/** Saves a file and returns the path it is served under. */
export function storeFile({ files }: Database, name: string, file: StoredFile): string {
  const extension = /\.([a-z0-9]{1,8})$/i.exec(name)?.[1]?.toLowerCase() ?? 'bin';
  const path = `/api/uploads/${randomBytes(16).toString('hex')}.${extension}`;
  files.set(path, { ...file, name });
  return path;
}

/** Saves the preview picture that players show before an uploaded video starts. */
export function storePoster({ files }: Database, videoPath: string, poster: StoredFile): void {
  files.set(videoPath.replace(/\.\w+$/, '.poster.jpg'), poster);
}

/** Returns the part that a `Range: bytes=first-last` header asks for. Either end can be missing. */
function parseRange(header: string | undefined, size: number): { first: number; last: number } | undefined {
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  const first = from ? Number(from) : Math.max(0, size - Number(to));
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return { first, last };
}

/** Serves an upload to anyone who knows its name, because pictures and players can't send a token. */
export function serveFile(
  database: Database,
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
) {
  const file = database.files.get(path);
  if (!file || isWithheld(database, path)) throw new Refusal(404, 'That file does not exist.');
  const size = file.bytes.length;
  response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin');
  // Browsers revalidate a file at every use, so that a removed file also disappears for people who have already seen it.
  // The content behind a name never changes, so a file that still exists isn't sent twice.
  const version = `"${path.split('/').at(-1)}"`;
  response.setHeader('Cache-Control', 'no-cache');
  response.setHeader('ETag', version);
  response.setHeader('Accept-Ranges', 'bytes');
  const isViewable = VIEWABLE_TYPES.test(file.type);
  const type = file.type === 'text/plain' ? 'text/plain; charset=utf-8' : file.type;
  response.setHeader('Content-Type', isViewable ? type : 'application/octet-stream');
  // Files that can only be downloaded get their name from the link.
  response.setHeader(
    'Content-Disposition',
    isViewable ? createInlineHeader(file.name ?? 'file') : 'attachment',
  );

  if (request.headers['if-none-match'] === version) {
    response.writeHead(304).end();
    return;
  }
  const range = parseRange(request.headers.range, size);
  if (range && range.first > range.last) {
    response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end();
    return;
  }
  const { first, last } = range ?? { first: 0, last: size - 1 };
  if (range) response.setHeader('Content-Range', `bytes ${first}-${last}/${size}`);
  response.writeHead(range ? 206 : 200, { 'Content-Length': last - first + 1 });
  response.end(request.method === 'HEAD' ? undefined : file.bytes.subarray(first, last + 1));
}
