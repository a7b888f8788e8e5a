import type { Endpoint, RequestParts } from '#contract/endpoint.ts';

/** Returns the path and `fetch` options for an endpoint. */
export function getEndpointCall<Args extends readonly unknown[]>(
  endpoint: Endpoint<Args, RequestParts, unknown>,
  args: Args,
) {
  const parts = endpoint.request(...args);
  const headers: Record<string, string> = {};
  if (parts.body !== undefined) headers['Content-Type'] = 'application/json';
  if (parts.adminSession !== undefined) headers['X-Admin-Session'] = parts.adminSession;
  return {
    path: fillPath(endpoint.path, parts.path) + getQuery(parts.query),
    options: { method: endpoint.method, headers, body: JSON.stringify(parts.body) },
  };
}

function fillPath(path: string, values: RequestParts['path'] = {}): string {
  return path.replace(/\{(\w+)\}/g, (_, name) => encodeSegment(String(values[name] ?? '')));
}

/**
 * Keeps a value within one segment of the path. Otherwise `..`, slashes and empty values could lead to another endpoint.
 */
function encodeSegment(value: string): string {
  if (value === '' || value === '.' || value === '..')
    throw new RangeError(`"${value}" cannot be part of a path.`);
  return encodeURIComponent(value);
}

function getQuery(query: RequestParts['query'] = {}): string {
  const given = Object.entries(query).flatMap(([name, value]) =>
    value === undefined ? [] : [[name, String(value)]],
  );
  return given.length > 0 ? `?${new URLSearchParams(given)}` : '';
}
