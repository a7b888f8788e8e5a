import { DefaultHttpClient, type HttpRequest, HttpResponse, NullLogger } from '@microsoft/signalr';
import { startTimeout } from '../async.ts';
import { fetchAnswer } from '../requests/fetchAnswer.ts';
import { renewToken } from '../requests/session/refresh.ts';
import { getAccessToken } from '../requests/session/tokens.ts';

/**
 * Sends the requests that the hub client makes before it connects. By itself, the client would wait minutes on a dead
 * connection, and keep using a refused token until it expires. Here such a token is renewed, as for every other request,
 * and the next attempt uses the new one.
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

async function negotiate({ url = '', method, headers }: HttpRequest): Promise<HttpResponse> {
  const { status, statusText, body } = await fetchAnswer(url, { method, headers });
  return new HttpResponse(status, statusText, body);
}

/** The server's handshake normally arrives immediately. */
const HANDSHAKE_TIMEOUT_MS = 10_000;

/**
 * Closes a socket that gets no handshake. Browsers would wait minutes for it, and until then the hub client could
 * neither continue nor stop.
 */
function withHandshakeTimeout(Socket: typeof WebSocket): typeof WebSocket {
  return class extends Socket {
    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols);
      const cancelTimeout = startTimeout(HANDSHAKE_TIMEOUT_MS, () => this.close());
      for (const event of ['message', 'close']) this.addEventListener(event, cancelTimeout, { once: true });
    }
  };
}

/** In Node, the hub client uses its own socket class. */
export const socketOptions = () =>
  'process' in globalThis ? {} : { WebSocket: withHandshakeTimeout(WebSocket) };
