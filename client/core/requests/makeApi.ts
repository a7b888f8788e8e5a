import type { AnyEndpoint, Endpoint, RequestParts, UploadEndpoint } from '#contract/endpoint.ts';
import { validateAnswer } from '../records/validatePart.ts';
import { getEndpointCall } from './endpointCall.ts';
import { getFailureKind } from './failure.ts';
import { apiRequest } from './request.ts';
import { type OnProgress, uploadFile } from './upload.ts';

/** One method for each endpoint of a table, with the endpoint's arguments and response. Uploads take a file. */
type Api<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends UploadEndpoint<infer Answer>
    ? (file: File, onProgress?: OnProgress) => Promise<Answer>
    : Table[Name] extends Endpoint<infer Args, RequestParts, infer Answer>
      ? (...args: Args) => Promise<Answer>
      : never;
};

/**
 * Creates the methods for a table of endpoints. Screens that load on first use have their own table, so that it isn't part
 * of the first download. `onChanged` runs after every request that may have changed something on the server.
 */
export function makeApi<Table extends Readonly<Record<string, AnyEndpoint>>>(
  table: Table,
  onChanged?: () => void,
): Api<Table> {
  const methods = Object.entries(table).map(([name, endpoint]) => {
    const send = createSender(endpoint);
    const method = async (...args: readonly never[]) => {
      const reportChange = () => endpoint.method !== 'GET' && onChanged?.();
      const answer = await send(...args).catch(failure => {
        if (getFailureKind(failure) === 'unknown') reportChange();
        throw failure;
      });
      reportChange();
      return validateAnswer(answer, endpoint.like);
    };
    return [name, method];
  });
  return Object.fromEntries(methods);
}

function createSender(endpoint: AnyEndpoint | UploadEndpoint<unknown>) {
  if ('takesFile' in endpoint)
    return (file: File, onProgress?: OnProgress) => uploadFile(file, onProgress, endpoint.path);
  return (...args: readonly never[]) => {
    const { path, options } = getEndpointCall(endpoint, args);
    return apiRequest(path, options);
  };
}
