import { readdirSync, readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, join } from 'node:path';
import { getFileType } from '#rules/fileTypes.ts';
import { foldText } from '#rules/text/foldText.ts';
import { Refusal } from '../checks.ts';
import { answerJson } from '../web/http.ts';

/**
 * Replaces both GIF providers, so that GIF search works without them. To test failures, search for `429` or `500`: both
 * providers respond with that status. To make only one provider fail, put its name in front, such as `klipy 429`.
 */
const GIPHY = /^\/v1\/gifs\/(search|trending)$/;
const KLIPY = /^\/api\/v1\/[^/]+\/gifs\/(search|trending)$/;
const FILES = '/v1/gifs/files/';

/** Matches the address of a GIF on this server, under any of the server's host names. */
export const GIF_FILE = new RegExp(String.raw`^http://(?:[\w-]+|[\d.]+)(?::\d+)?${FILES}`);

const FOLDER = join(import.meta.dirname, 'gifs');

export const isGifAddress = ({ pathname }: URL): boolean =>
  pathname.startsWith(FILES) || GIPHY.test(pathname) || KLIPY.test(pathname);

function refuseIfAsked(query: string, provider: 'giphy' | 'klipy') {
  const [, name = provider, status] = /^(?:(giphy|klipy) )?(429|500)$/.exec(query) ?? [];
  if (status && name === provider) throw new Refusal(Number(status), 'This failure was requested.');
}

export function answerGifs(request: IncomingMessage, response: ServerResponse, url: URL): void {
  if (url.pathname.startsWith(FILES)) {
    const name = basename(url.pathname);
    if (!readdirSync(FOLDER).includes(name)) throw new Refusal(404, 'That GIF does not exist.');
    response.setHeader('Content-Type', getFileType(name));
    response.end(readFileSync(join(FOLDER, name)));
    return;
  }
  const query = foldText(url.searchParams.get('q') ?? '');
  const isGiphy = GIPHY.test(url.pathname);
  refuseIfAsked(query, isGiphy ? 'giphy' : 'klipy');

  const found = readdirSync(FOLDER)
    .map((file, index) => ({
      index,
      id: file,
      title: file.replace('.gif', '').replaceAll('-', ' '),
      url: `http://${request.headers.host}${FILES}${file}`,
    }))
    // Each provider has half of the GIFs.
    .filter(({ title, index }) => title.includes(query) && (index % 2 === 0) === isGiphy);
  if (isGiphy) {
    const data = found.map(({ id, title, url }) => ({
      id,
      title,
      images: { fixed_width: { url }, original: { url } },
    }));
    answerJson(response, { data });
  } else {
    const data = found.map(({ id, title, url }) => ({ id, title, file: { md: { gif: { url } } } }));
    answerJson(response, { data: { data } });
  }
}
