/*
 * Checks the requests that the contract's endpoints build, without a server or a network. Request
 * builders get sample arguments, and the results are compared with the expected path, query or
 * body. The last two tests also read an endpoint's `method` or `path`, which its builder doesn't
 * return.
 */
import { expect, test } from 'vitest';
import { endpoints } from './endpoints.ts';

const { channelTable, createChannel, register, removePushToken, schedule, scheduled, searchMessages } =
  endpoints;
const ada = { userName: 'ada', password: 'pw', displayName: 'Ada', email: 'a@b.c', note: '', website: '' };
/**
 * The space in `revision` shows that the builder passes on the raw value, without URL encoding.
 */
const row = { id: '7', revision: 'a b' };

// The requests are built while this table is evaluated, before its tests run. `toEqual` ignores
// undefined properties: `from: ''` becomes undefined, so the first case matches a query with just
// `q`.
test.each([
  [
    'a search leaves out empty filters',
    searchMessages.request('s', { q: 'cake', from: '', hasAttachment: false }),
    { path: { serverId: 's' }, query: { q: 'cake' } },
  ],
  [
    'the search sends its filter for messages with files as true',
    searchMessages.request('s', { hasAttachment: true }),
    { path: { serverId: 's' }, query: { hasAttachment: true } },
  ],
  [
    'requests the scheduled messages of one conversation',
    scheduled.request({ conversationId: 'c' }),
    { query: { conversationId: 'c' } },
  ],
  [
    'a scheduled message sends its target in the body',
    schedule.request({ channelId: 'c' }, 'hi', 'noon'),
    { body: { channelId: 'c', content: 'hi', sendAt: 'noon' } },
  ],
  [
    'a sign-up without an invite sends null',
    register.request({ ...ada, inviteCode: '' }).body.inviteCode,
    null,
  ],
  [
    'a channel without a category sends null',
    createChannel.request('s', 'general', 'Text').body.categoryId,
    null,
  ],
  [
    'deletes an entry with the revision that the user saw',
    endpoints.deleteTableRow.request('c', row),
    { path: { channelId: 'c', rowId: '7' }, query: { revision: 'a b' } },
  ],
])('%s', (_, sent, expected) => expect(sent).toEqual(expected));

test('a push token is removed with a DELETE request that has a body', () => {
  expect(removePushToken.method).toBe('DELETE');
  expect(removePushToken.request('t').body).toEqual({ token: 't' });
});

test("the address of a channel's table ends with a slash", () => {
  expect(channelTable.path).toBe('/api/channels/{channelId}/table/');
});
