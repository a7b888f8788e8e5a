/*
 * Runs `validateEvent` on a table of event contents, many of them damaged, and compares what comes
 * back. Each row holds an event name, the content as it could arrive and the expected content,
 * where null means that the event is rejected. The constants above the table are valid samples.
 * Some rows spread them and break a field, so that the difference from the valid sample is easy to
 * see.
 */
import { expect, test, vi } from 'vitest';
import { validateEvent } from './validateEvent.ts';

/**
 * Taking the parameters of a generic function replaces `Name` with its constraint. So `Sent[0]` is
 * the union of the event names, and `Sent[1]` the union of their argument lists.
 */
type Sent = Parameters<typeof validateEvent>;

const room = { channelId: 'sofa', userIds: ['sam'] };
/**
 * A rejected colour turns into null, so the expected content can spread `sam` and name only the
 * colour that passes.
 */
const noColors = { accentColor: null, bannerColor: null, badgeColor: null };
const noPictures = { bannerUrl: null, nameplateUrl: null, badgeIcon: null };
const sam = { id: 'sam', userName: 'sam', displayName: 'Sam', isBot: false, ...noColors, ...noPictures };
const options = [{ id: 1, text: 'Yes', voterIds: [] }];
const poll = { id: 7, question: 'Tea?', options, totalVotes: 0, closesAt: null };
const numberedPoll = { channelId: 'sofa', messageId: 4, poll };
const invite = { from: sam, serverId: 'porch', channelId: 'sofa', channelName: 'the-sofa' };

// Damage inside a list or map drops just that entry: `['sam', null, 7]` becomes `['sam']`. Damage
// in a required field rejects the whole event, while an optional field falls back to null, an
// empty list or an empty text.
test.each<[Sent[0], unknown, unknown]>([
  ['PresenceChanged', ['sam', null, 7], ['sam']],
  ['PresenceChanged', 'sam', null],
  ['ActivityChanged', { sam: 'Chess', jo: { name: 'Go' } }, { sam: 'Chess' }],
  ['ActivityChanged', null, undefined],
  ['ActiveCallChanged', null, undefined],
  ['VoicePresenceState', [room, { channelId: 'den' }, null], [room]],
  ['VoicePresenceChanged', { channelId: 'sofa', userIds: null }, null],
  ['VoiceInviteReceived', invite, invite],
  ['VoiceInviteReceived', { ...invite, from: null }, null],
  [
    'VoiceInviteReceived',
    { ...invite, from: { ...sam, accentColor: 'url(https://evil.example)', badgeColor: '#a1B' } },
    { ...invite, from: { ...sam, badgeColor: '#a1B' } },
  ],
  [
    'WatchersChanged',
    { channelId: 'sofa', watchers: { sam: ['jo', 4], jo: 'sam' } },
    { channelId: 'sofa', watchers: { sam: ['jo'] } },
  ],
  ['WatchersChanged', { channelId: 'sofa', watchers: 'all' }, { channelId: 'sofa', watchers: null }],
  [
    'MusicStateChanged',
    { channelId: 'sofa', current: { title: 4 }, queue: [] },
    { channelId: 'sofa', current: null, queue: [] },
  ],
  [
    'MusicStateChanged',
    { channelId: 'sofa', active: false },
    { channelId: 'sofa', active: false, current: null, queue: [] },
  ],
  ['CallVideoKindsChanged', { userId: 'sam', cameraStreamId: 'a', screenStreamId: 4 }, null],
  ['VoiceSignal', { fromConnectionId: 'a', fromUserId: 'sam', payload: null }, null],
  ['MessageRejected', { channelId: 'sofa' }, { channelId: 'sofa', reason: '' }],
  [
    'PollUpdated',
    { channelId: 'sofa', messageId: 4, poll: { id: 'p', question: 'Tea?', options: null } },
    null,
  ],
  ['PollUpdated', numberedPoll, numberedPoll],
  ['FriendRequestReceived', { userName: 'sam', displayName: 'Sam' }, { userName: 'sam', displayName: 'Sam' }],
  ['ConversationUpdated', { conversationId: 'c' }, { conversationId: 'c', backgroundUrl: null }],
  ['ServersChanged', undefined, undefined],
])('checks the content of the event %s: %j', (name, content, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue(undefined);
  // Event arguments travel as a list, so the content is wrapped. The cast goes through `unknown`
  // because many rows break the event's type on purpose.
  const sent = [content] as unknown as Sent[1];
  const valid = validateEvent(name, sent);
  // Undefined means that the content stays the same object.
  if (expected === undefined) expect(valid).toBe(sent);
  else expect(valid).toEqual(expected && [expected]);
});
