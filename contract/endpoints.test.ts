import { expect, test } from 'vitest';
import { endpoints } from './endpoints.ts';

const { channelTable, createChannel, register, removePushToken, schedule, scheduled, searchMessages } =
  endpoints;
const ada = { userName: 'ada', password: 'pw', displayName: 'Ada', email: 'a@b.c', note: '', website: '' };
const row = { id: '7', revision: 'a b' };

/** What the server expects where one would guess otherwise. */
test.each([
  [
    'a search leaves out empty filters',
    searchMessages.request('s', { q: 'cake', from: '', hasAttachment: false }),
    { path: { serverId: 's' }, query: { q: 'cake' } },
  ],
  [
    'a ticked file filter is sent as true',
    searchMessages.request('s', { hasAttachment: true }),
    { path: { serverId: 's' }, query: { hasAttachment: true } },
  ],
  [
    'scheduled messages are asked for by their target',
    scheduled.request({ conversationId: 'c' }),
    { query: { conversationId: 'c' } },
  ],
  [
    'a scheduled message names its target beside its text',
    schedule.request({ channelId: 'c' }, 'hi', 'noon'),
    { body: { channelId: 'c', content: 'hi', sendAt: 'noon' } },
  ],
  [
    'a sign-up without an invite says null',
    register.request({ ...ada, inviteCode: '' }).body.inviteCode,
    null,
  ],
  [
    'a channel outside every category says null',
    createChannel.request('s', 'general', 'Text').body.categoryId,
    null,
  ],
  [
    'an entry is deleted at the revision that was seen',
    endpoints.deleteTableRow.request('c', row),
    { path: { channelId: 'c', rowId: '7' }, query: { revision: 'a b' } },
  ],
])('%s', (_, sent, expected) => expect(sent).toEqual(expected));

test('a push token is removed by a DELETE with a body', () => {
  expect(removePushToken.method).toBe('DELETE');
  expect(removePushToken.request('t').body).toEqual({ token: 't' });
});

test("the address of a channel's table ends with a slash", () => {
  expect(channelTable.path).toBe('/api/channels/{channelId}/table/');
});
