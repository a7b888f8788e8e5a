import { DefaultHttpClient, type HttpRequest, HttpResponse, NullLogger } from '@microsoft/signalr';
import { startTimeout } from '../async.ts';
import { fetchAnswer } from '../requests/fetchAnswer.ts';
import { renewToken } from '../requests/session/refresh.ts';
import { getAccessToken } from '../requests/session/tokens.ts';

/**
 * Sends what the hub client asks before it connects. By itself it would wait minutes on a connection that has died, and
 * present a token that the server refuses until that expires: here such a token is renewed, as for every other request,
 * and the next attempt has the new one.
 */
export class ConnectionRequests extends DefaultHttpClient {
  constructor() {
    super(NullLogger.instance);
  }

  override async send(request: HttpRequest): Promise<HttpResponse> {
    const token = getAccessToken();
    const response = request.url?.includes('/negotiate')
      ? await negotiate(request)
      : await super.send(request);
    if (response.statusCode === 401 && token !== null) await renewToken(token);
    return response;
  }
}

/** It opens no connection yet, so it may be sent twice. */
async function negotiate({ url = '', method, headers }: HttpRequest): Promise<HttpResponse> {
  const { status, statusText, body } = await fetchAnswer(url, { method, headers }, { againAfterMs: 3_000 });
  return new HttpResponse(status, statusText, body);
}

/** The server's handshake comes at once. */
const GREETED_WITHIN_MS = 10_000;

/** Browsers wait minutes for a server that has fallen silent, and the hub client can neither go on nor stop meanwhile. */
function impatient(Socket: typeof WebSocket): typeof WebSocket {
  return class extends Socket {
    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols);
      const greeted = startTimeout(GREETED_WITHIN_MS, () => this.close());
      for (const event of ['message', 'close']) this.addEventListener(event, greeted, { once: true });
    }
  };
}

/** Outside browsers the hub client brings a socket of its own. */
export const socketOptions = () => ('process' in globalThis ? {} : { WebSocket: impatient(WebSocket) });
