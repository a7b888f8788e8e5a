import type { IncomingMessage, ServerResponse } from 'node:http';
import { getRefusal, Refusal } from '../checks.ts';

const MAX_JSON_BYTES = 2_000_000;
const MAX_FORM_BYTES = 1_100_000_000;

/**
 * Reads the body of a request: a form with a file, JSON, or undefined if there is none. Only
 * signed-in users can send files.
 */
export async function readBody(request: IncomingMessage, isSignedIn: boolean): Promise<unknown> {
  const type = request.headers['content-type'] ?? '';
  const isForm = type.startsWith('multipart/form-data');
  const largest = isForm && isSignedIn ? MAX_FORM_BYTES : MAX_JSON_BYTES;
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length;
    // If a body is too large, reads it to the end without keeping it. Clients that are cut off early never see the error.
    if (size <= largest) parts.push(part);
    else parts.length = 0;
  }
  if (size > largest) throw new Refusal(413, "That's too large.");
  if (size === 0) return undefined;
  const body = new Response(Buffer.concat(parts), { headers: { 'Content-Type': type } });
  try {
    return await (isForm ? body.formData() : body.json());
  } catch {
    throw new Refusal(400, 'The server could not read the request.');
  }
}

/** Without a value, responds with 204, which has no body. */
export function answerJson(response: ServerResponse, value: unknown, status = 200) {
  response.setHeader('Cache-Control', 'no-store');
  if (value === undefined) {
    response.writeHead(204).end();
    return;
  }
  response
    .writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' })
    .end(JSON.stringify(value));
}

export function answerFailure(response: ServerResponse, failure: unknown) {
  const refusal = getRefusal(failure);
  if (response.headersSent) {
    response.destroy();
  } else if (refusal) {
    answerJson(response, { error: refusal.message }, refusal.status);
  } else if (failure instanceof URIError) {
    answerJson(response, { error: 'The server could not read the address.' }, 400);
  } else {
    console.error('[server]', failure);
    answerJson(response, { error: 'Something went wrong on the server.' }, 500);
  }
}

export type ClientInfo = { readonly ip: string; readonly userAgent: string };

export const getClientInfo = ({ socket, headers }: IncomingMessage): ClientInfo => ({
  // A dual-stack socket reports IPv4 addresses as `::ffff:127.0.0.1`.
  ip: (socket.remoteAddress ?? '').replace(/^::ffff:(?=[\d.]+$)/, ''),
  userAgent: (headers['user-agent'] ?? '').slice(0, 400),
});

export function getBearerToken(request: IncomingMessage): string | undefined {
  return /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
}

/**
 * Allows requests from pages of other origins, because the desktop and phone apps load the client from elsewhere. This is
 * safe, because nothing here relies on cookies.
 */
export function allowOrigins(request: IncomingMessage, response: ServerResponse) {
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin ?? '*');
  response.setHeader('Access-Control-Allow-Credentials', 'true');
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader(
    'Access-Control-Allow-Headers',
    request.headers['access-control-request-headers'] ?? 'Authorization, Content-Type',
  );
  // Clients read the current time from this header in case their own clock is wrong. Node's own header ignores a
  // clock that tests have set.
  response.setHeader('Date', new Date().toUTCString());
  response.setHeader('Access-Control-Expose-Headers', 'Date');
  response.setHeader('Access-Control-Max-Age', '600');
  response.setHeader('Vary', 'Origin, Access-Control-Request-Headers');
}
