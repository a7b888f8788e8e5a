/*
 * Checks how an endpoint and its arguments become a path and `fetch` options. The endpoints are
 * built with the contract's own helpers, and nothing is sent.
 */
import { expect, test } from 'vitest';
import { del, get, put } from '#contract/endpoint.ts';
import { getEndpointCall } from './endpointCall.ts';

const member = get('/api/servers/{serverId}/members/{userId}', (serverId: string, userId: string) => ({
  path: { serverId, userId },
}));

// The percent sign is encoded too, so `%2f` in an id becomes `%252f` and can't be decoded to a
// slash. Three dots are an ordinary name, unlike one or two.
test.each([
  ['s1', 'u1', '/api/servers/s1/members/u1'],
  ['a/b', 'c?d#e', '/api/servers/a%2Fb/members/c%3Fd%23e'],
  ['..%2f', 'é ', '/api/servers/..%252f/members/%C3%A9%20'],
  ['...', '$&', '/api/servers/.../members/%24%26'],
])('keeps the ids %o and %o in their own segments of the path', (serverId, userId, path) => {
  expect(getEndpointCall(member, [serverId, userId]).path).toBe(path);
});

// Encoding wouldn't help here: dots stay as they are, and an empty id would leave an empty
// segment.
test.each(['', '.', '..'])('refuses the id %o, which would change the path', id => {
  expect(() => getEndpointCall(member, ['s1', id])).toThrow('cannot be part of a path');
});

test('leaves out undefined query values and encodes the others', () => {
  const search = get('/api/search', (q: string, from?: string, before?: number) => ({
    query: { q, from, before, exact: true as const },
  }));
  // Only undefined is left out, so the 0 stays. In a query, spaces become `+`, but in a path
  // `%20`.
  expect(getEndpointCall(search, ['fish & chips', undefined, 0]).path).toBe(
    '/api/search?q=fish+%26+chips&before=0&exact=true',
  );
  // Without any values there is no question mark either.
  expect(getEndpointCall(get('/api/search'), []).path).toBe('/api/search');
});

test('sends a body as JSON, even with DELETE, and an admin session in a header', () => {
  const forget = del('/api/tokens', (token: string) => ({ body: { token, note: undefined } }));
  // `JSON.stringify` drops the undefined `note`.
  expect(getEndpointCall(forget, ['t1']).options).toEqual({
    method: 'DELETE',
    headers: { 'Content-Type': 'application/json' },
    body: '{"token":"t1"}',
  });
  const lock = put('/api/admin/lock', (adminSession: string) => ({ adminSession }));
  // Without a body there is no `Content-Type` header.
  expect(getEndpointCall(lock, ['a1']).options).toEqual({
    method: 'PUT',
    headers: { 'X-Admin-Session': 'a1' },
    body: undefined,
  });
});
