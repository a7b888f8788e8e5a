import type { IncomingMessage, ServerResponse } from 'node:http';
import { Refusal } from './checks.ts';

const LARGEST_JSON_BODY = 2_000_000;

/** The body of a request, or undefined when it has none. */
export async function readJson(request: IncomingMessage): Promise<unknown> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length;
    if (size > LARGEST_JSON_BODY) throw new Refusal(413, 'That is too much at once.');
    parts.push(part);
  }
  if (size === 0) return undefined;
  try {
    return JSON.parse(Buffer.concat(parts).toString('utf8'));
  } catch {
    throw new Refusal(400, 'The request is not JSON.');
  }
}

/** Undefined is answered as 204, which has no body. */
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
  if (response.headersSent) {
    response.destroy();
  } else if (failure instanceof Refusal) {
    answerJson(response, { error: failure.message }, failure.status);
  } else {
    console.error('[server]', failure);
    answerJson(response, { error: 'Something went wrong on the server.' }, 500);
  }
}

/** The token of a header `Authorization: Bearer <token>`. */
export function bearerToken(request: IncomingMessage): string | undefined {
  return /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
}

/**
 * Lets pages of another origin call: the desktop and the phone app load the client from elsewhere.
 * Nothing here trusts cookies, so a strange page gains nothing by it.
 */
export function allowOrigins(request: IncomingMessage, response: ServerResponse) {
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin ?? '*');
  response.setHeader('Access-Control-Allow-Credentials', 'true');
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader(
    'Access-Control-Allow-Headers',
    request.headers['access-control-request-headers'] ?? 'Authorization, Content-Type',
  );
  response.setHeader('Access-Control-Max-Age', '600');
  response.setHeader('Vary', 'Origin, Access-Control-Request-Headers');
}
