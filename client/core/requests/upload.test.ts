// @vitest-environment happy-dom
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openPage } from '../testing/page.ts';

/**
 * Writes one reply. The body arrives as finished text, so a handler can decide on it without
 * reading the stream itself.
 */
type Answer = (request: IncomingMessage, response: ServerResponse, body: string) => void;

/** How this test's server answers. The real server doesn't fail on demand. */
let answer: Answer;
/**
 * Looks up `answer` on each request, so a test changes the server's behaviour by assigning it,
 * even though the server started earlier.
 */
const server = createServer(async (request, response) => answer(request, response, await text(request)));

/**
 * Only the type is named here. The module is loaded in `beforeAll`, once the page has its origin,
 * which includes a port that isn't known before the server listens.
 */
let uploadFile: typeof import('./upload.ts').uploadFile;
beforeAll(async () => {
  // Port 0 lets the system pick a free port, and `address()` can tell which one only after
  // listening has begun.
  await new Promise<void>(resolve => server.listen(0, resolve));
  openPage({ origin: `http://localhost:${(server.address() as AddressInfo).port}` });
  ({ uploadFile } = await import('./upload.ts'));
});
afterAll(() => {
  // `close` alone waits for open connections to end, and a browser-like client may keep some
  // alive.
  server.closeAllConnections();
  server.close();
});

const photo = new File(['a photo'], 'photo.png', { type: 'image/png' });

// The first attempt doesn't carry `a2` and gets 401, the renewal hands out `a2`, and the second
// attempt gets `kept`. A form without the right field or file name would get `{}`, and the
// comparison would fail.
test('uploads the file, with a new token if the old one has expired', async () => {
  localStorage.setItem('quorvel.refreshToken', 'r1');
  const kept = { url: '/api/uploads/1.png', name: 'photo.png', type: 'image/png', size: 7 };
  const accessTokenExpiresAt = new Date(Date.now() + 600_000).toISOString();
  answer = ({ url, headers }, response, body) => {
    if (url === '/api/auth/refresh')
      response.end(JSON.stringify({ accessToken: 'a2', refreshToken: 'r2', accessTokenExpiresAt }));
    else if (headers.authorization !== 'Bearer a2') response.writeHead(401).end();
    else response.end(JSON.stringify(body.includes('name="file"; filename="photo.png"') ? kept : {}));
  };
  expect(await uploadFile(photo)).toEqual(kept);
});

// Only an error text in the server's own JSON form reaches the user. In the last row no response
// comes at all, hence status 0, and the photo is still readable, so the plain upload failure is
// kept.
test.each<[string, Answer, number, string]>([
  [
    'the server says why it refuses',
    (_, response) => response.writeHead(413).end('{"error":"Files have at most 50 MB."}'),
    413,
    'Files have at most 50 MB.',
  ],
  [
    'a proxy refuses',
    (_, response) => response.writeHead(502, 'Bad Gateway').end('<html>'),
    502,
    'Cannot reach the Quorvel server.',
  ],
  [
    'the response is not JSON',
    (_, response) => response.end('<html>'),
    200,
    'Cannot reach the Quorvel server.',
  ],
  ['the network breaks', request => request.socket.destroy(), 0, 'Upload failed.'],
])('when %s, the upload rejects with an error message for the user', async (_, fault, status, message) => {
  answer = fault;
  await expect(uploadFile(photo)).rejects.toMatchObject({ status, message });
});

test('distinguishes a file that can no longer be read from a lost connection', async () => {
  answer = request => request.socket.destroy();
  const changed = new File(['a photo'], 'photo.png');
  // Replaces the method that `uploadFile` probes with after a failure. The connection breaks just
  // as in the last row above, so only this rejected read leads to the other message.
  const slice = () => ({ arrayBuffer: () => Promise.reject(new DOMException('', 'NotReadableError')) });
  await expect(uploadFile(Object.assign(changed, { slice }))).rejects.toMatchObject({
    message: 'This is a folder, or a file that was moved or changed. Please choose a file again.',
  });
});
