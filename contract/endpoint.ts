import type { Model, ModelOf } from './model.ts';

/**
 * Each endpoint is described in one line, which the client and the server both use:
 *
 *   contract   openDm: post('/api/dms', (userId: string) => ({ body: { userId } })).answers<DirectConversation>()
 *   client     const conversation = await api.openDm(userId)
 *   server     openDm: ({ database, user, body }) => the DirectConversation
 *
 * `localserver/web/handlers.ts` lists the endpoints that the local server doesn't support.
 */
export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** Names of the path parameters, such as `channelId` in `/api/channels/{channelId}`. */
type PathNames<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | PathNames<Rest>
  : never;

/** The contents of one request. Query values and body fields that are undefined aren't sent. */
export type RequestParts = {
  readonly path?: Readonly<Record<string, string | number>>;
  readonly query?: Readonly<Record<string, string | number | true | undefined>>;
  readonly body?: unknown;
  /** The token of an unlocked admin console, sent in the header `X-Admin-Session`. */
  readonly adminSession?: string;
};

/** A request needs a value for each path parameter. */
type PartsFor<Path extends string> = RequestParts &
  ([PathNames<Path>] extends [never]
    ? { readonly path?: never }
    : { readonly path: Readonly<Record<PathNames<Path>, string | number>> });

export type Endpoint<Args extends readonly unknown[], Parts extends RequestParts, Answer> = {
  readonly method: Method;
  readonly path: string;
  /** Converts the caller's arguments to a request. */
  readonly request: (...args: Args) => Parts;
  /** Only carries the type. Never set at runtime. */
  readonly answer?: Answer;
  /** The parts of the response that the client relies on. */
  readonly like?: Model;
};

export type AnyEndpoint = Endpoint<readonly never[], RequestParts, unknown>;

/** An endpoint with an empty response. Call `answers` if it returns something. */
type Described<Args extends readonly unknown[], Parts extends RequestParts> = Endpoint<Args, Parts, void> & {
  answers<Answer>(like?: ModelOf<Answer>): Endpoint<Args, Parts, Answer>;
};

function describedBy(method: Method) {
  function describe<Path extends string>(
    path: [PathNames<Path>] extends [never] ? Path : never,
  ): Described<[], Record<never, never>>;
  function describe<Path extends string, Args extends readonly unknown[], Parts extends PartsFor<Path>>(
    path: Path,
    request: (...args: Args) => Parts,
  ): Described<Args, Parts>;
  function describe(path: string, request: (...args: unknown[]) => RequestParts = () => ({})) {
    const endpoint = { method, path, request };
    return {
      ...endpoint,
      answers: (like?: Model) => (like === undefined ? endpoint : { ...endpoint, like }),
    };
  }
  return describe;
}

/** Accepts one file, in the field `file` of a form. The client's method sends the file and reports the progress. */
export type UploadEndpoint<Answer> = Endpoint<[form: FormData], { readonly body: FormData }, Answer> & {
  readonly takesFile: true;
};

/** `upload('/api/uploads').answers<UploadResult>()` creates `api.upload(file, onProgress)`. */
export function upload(path: string): UploadEndpoint<void> & { answers<Answer>(): UploadEndpoint<Answer> } {
  const endpoint = {
    method: 'POST',
    path,
    request: (form: FormData) => ({ body: form }),
    takesFile: true,
  } as const;
  return { ...endpoint, answers: () => endpoint };
}

export const get = describedBy('GET');
export const post = describedBy('POST');
export const put = describedBy('PUT');
export const patch = describedBy('PATCH');
export const del = describedBy('DELETE');
