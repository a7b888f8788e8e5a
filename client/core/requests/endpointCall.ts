import type { Endpoint, RequestParts } from '#contract/endpoint.ts';

/** The address and the options with which an endpoint is called. */
export function getEndpointCall<Args extends readonly unknown[]>(
  endpoint: Endpoint<Args, RequestParts, unknown>,
  args: Args,
) {
  const parts = endpoint.request(...args);
  const headers: Record<string, string> = {};
  if (parts.body !== undefined) headers['Content-Type'] = 'application/json';
  if (parts.adminSession !== undefined) headers['X-Admin-Session'] = parts.adminSession;
  return {
    path: filledPath(endpoint.path, parts.path) + queryText(parts.query),
    options: { method: endpoint.method, headers, body: JSON.stringify(parts.body) },
  };
}

function filledPath(path: string, values: RequestParts['path'] = {}): string {
  return path.replace(/\{(\w+)\}/g, (_, name) => segment(String(values[name] ?? '')));
}

/** A value stays one segment of the path: `..`, slashes and empty values cannot lead to another endpoint. */
function segment(value: string): string {
  if (value === '' || value === '.' || value === '..')
    throw new RangeError(`"${value}" cannot stand in an address.`);
  return encodeURIComponent(value);
}

function queryText(query: RequestParts['query'] = {}): string {
  const given = Object.entries(query).flatMap(([name, value]) =>
    value === undefined ? [] : [[name, String(value)]],
  );
  return given.length > 0 ? `?${new URLSearchParams(given)}` : '';
}
