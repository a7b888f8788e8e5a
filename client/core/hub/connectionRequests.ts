import { DefaultHttpClient, type HttpRequest, type HttpResponse, NullLogger } from '@microsoft/signalr';
import { renewToken } from '../requests/refresh.ts';
import { getAccessToken } from '../requests/tokens.ts';

/**
 * Sends what the hub client asks before it connects. By itself it would present a token that the server refuses until
 * that expires: here such a token is renewed, as for every other request, and the next attempt has the new one.
 */
export class ConnectionRequests extends DefaultHttpClient {
  constructor() {
    super(NullLogger.instance);
  }

  override async send(request: HttpRequest): Promise<HttpResponse> {
    const token = getAccessToken();
    const response = await super.send(request);
    if (response.statusCode === 401 && token !== null) await renewToken(token);
    return response;
  }
}
