import type { AnyEndpoint, Endpoint, RequestParts } from '#contract/endpoint.ts';
import { endpointCall } from './endpointCall.ts';
import { apiRequest } from './request.ts';

/** One method for each endpoint of a table, with the endpoint's arguments and answer. */
export type Api<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends Endpoint<infer Args, RequestParts, infer Answer>
    ? (...args: Args) => Promise<Answer>
    : never;
};

/**
 * Screens that are loaded on first use make their calls from their own table, so that it stays out of the first
 * download. `onChanged` runs after every request that may have changed something there.
 */
export function makeApi<Table extends Readonly<Record<string, AnyEndpoint>>>(
  table: Table,
  onChanged?: () => void,
): Api<Table> {
  const methods = Object.entries(table).map(([name, endpoint]) => [
    name,
    async (...args: readonly never[]) => {
      const { path, options } = endpointCall(endpoint, args);
      const answer = await apiRequest(path, options);
      if (endpoint.method !== 'GET') onChanged?.();
      return answer;
    },
  ]);
  return Object.fromEntries(methods);
}
