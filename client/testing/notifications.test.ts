// @vitest-environment happy-dom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DEN_INVITE_MIME } from '#contract/chat/direct.ts';
import { combineStops } from '#core/listeners.ts';
import { desktopNotifications } from '#core/testing/desktopNotifications.ts';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';
import type { LocalServer } from '../../localserver/server.ts';
import { inviteFriend, type Person, signIn } from '../../localserver/testPerson.ts';

/** Checks how Maya is notified of what others do: sounds, system notifications and unread counts. */

let server: LocalServer;
let sam: Person;
let phone: Person;
let page: Awaited<ReturnType<typeof startPage>>;
/**
 * Ids used by all cases: `porch` is the server, `sofa` its text channel, `fire` its voice channel
 * and `convo` the direct conversation with Sam.
 */
let porch: string;
let sofa: string;
let fire: string;
let convo: string;
/**
 * Names of the sounds in the order in which they were played. Each case replaces the list just
 * before its event.
 */
let played: string[];

async function startPage() {
  const { startClient } = await import('../workspace/startClient.ts');
  const { startEvents } = await import('#core/servers/events.ts');
  return {
    end: combineStops([startClient(), startEvents()]),
    ...(await import('#core/hub/chatHub.ts')),
    ...(await import('#core/messages/chat.ts')),
    ...(await import('#core/messages/social.ts')),
    ...(await import('#core/notifications/focus.ts')),
    ...(await import('#core/people/blocks.ts')),
    ...(await import('#core/servers/serverLists.ts')),
    ...(await import('#core/servers/servers.ts')),
    ...(await import('#core/settings/settings.ts')),
    ...(await import('#core/sounds/sounds.ts')),
  };
}

// Runs once, so all cases share one server, page and set of people. What a case changes stays for
// the next unless the test resets it.
beforeAll(async () => {
  server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  sam = await addOtherPerson(server, 'sam');
  // Signs in to the same account as the page, so that Maya can also act from another device.
  phone = await signIn(server, 'maya', 'porch-light');
  await api.sendFriendRequest('sam');
  await sam.request('POST', `/api/friends/${phone.id}/accept`);
  porch = (await api.servers())[0]?.id ?? '';
  const channels = await api.serverChannels(porch);
  sofa = channels.find(({ type }) => type === 'Text')?.id ?? '';
  fire = channels.find(({ type }) => type === 'Voice')?.id ?? '';
  convo = (await api.openDm(sam.id)).id;
  page = await startPage();
  const isReady = () => page.useChat.getState().ready && page.useServers.getState().loaded;
  await vi.waitFor(() => expect(isReady()).toBe(true));
  // Notifications name the server, so wait until the page knows which server the channel belongs to.
  await vi.waitFor(() => expect(page.findServerOfChannel(sofa)).toBe(porch));
  await page.useChat.getState().join(sofa);
  await page.useChat.getState().loadHistory(sofa);
  await page.useSocial.getState().loadHistory(convo);
  // Replaces each sound with a function that notes its name. It looks up `played` when called, so
  // it writes to the current list even after a case has replaced it.
  for (const name of Object.keys(page.sounds) as (keyof typeof page.sounds)[])
    vi.spyOn(page.sounds, name).mockImplementation(() => void played.push(name));
});
afterAll(async () => {
  page.end();
  await closePage(server);
});

/**
 * Takes any person for the second argument but uses only the hub, so passing `phone` sends the
 * message as Maya herself.
 */
const sendMessage = (text: string, { hub } = sam) => hub.invoke('SendMessage', sofa, text, null, null);
const EVENTS = {
  message: () => sendMessage('Soup?'),
  mention: () => sendMessage('@maya Soup?'),
  'own message on the phone': () => sendMessage('Soup!', phone),
  poll: () => sam.hub.invoke('CreatePoll', sofa, 'Soup?', ['Yes', 'No'], true, null),
  // Kofi needs two codes: Sam's to get an account and one for the server. Only the second step
  // makes him join, which is what Maya is told about.
  async newcomer() {
    const { code } = (await sam.request('POST', '/api/invites')).body;
    const kofi = await inviteFriend(server, 'kofi', code);
    const invite = (await phone.request('POST', `/api/servers/${porch}/invites`)).body;
    await kofi.request('POST', '/api/servers/join', invite);
  },
  'direct message': () => sam.hub.invoke('SendDirectMessage', convo, 'Soup?', null, null),
  'voice invite': () => sam.hub.invoke('InviteToVoice', fire, phone.id),
  'den invite': () => {
    // The invitation travels as the attachment of an ordinary direct message, marked by its type.
    const card = { url: `den:${sam.id}`, name: "sam's room", type: DEN_INVITE_MIME, size: 0 };
    return sam.hub.invoke('SendDirectMessage', convo, '', card, null);
  },
  buzz: () => sam.hub.invoke('BuzzDirect', convo),
  'planned event': () =>
    sam.request('POST', `/api/servers/${porch}/events`, {
      name: 'Soup',
      description: null,
      locationType: 'External',
      channelId: null,
      externalLocation: 'the kitchen',
      startTime: '2999-01-01T18:00:00.000Z',
      frequency: 'DoesNotRepeat',
      coverImageUrl: null,
    }),
} satisfies Readonly<Record<string, () => Promise<unknown>>>;

/**
 * What Maya is looking at. `reading`: the end of the conversation. `above`: older messages of it, with its end out of view.
 * `elsewhere`: another conversation. `away`: another program.
 */
type Attention = 'reading' | 'above' | 'elsewhere' | 'away';
/**
 * Applied after the test has reset the muted channels and the mentions setting. Blocking Sam is
 * not reset, so the rows that use it have to stay at the end of the table.
 */
const SETTINGS = {
  usual: () => undefined,
  muted: () => page.useSettings.getState().update({ mutedChannels: [sofa, convo] }),
  'mentions only': () => page.useSettings.getState().update({ notifyMentionsOnly: true }),
  'Sam blocked': () => page.block(sam.id),
};
/**
 * Whatever is left out must not happen: `{}` expects no sound, no notification and an unread count
 * of 0.
 */
type Expected = { readonly sounds?: string; readonly shown?: string; readonly unread?: number };

// Among other things, the rows fix which events get through a setting: a mention gets through
// muting and a direct message through mentions only, while an ordinary message is silenced by
// both.
test.each<[event: keyof typeof EVENTS, Attention, keyof typeof SETTINGS, Expected]>([
  ['message', 'reading', 'usual', {}],
  ['message', 'above', 'usual', { unread: 1 }],
  ['message', 'elsewhere', 'usual', { sounds: 'message', unread: 1 }],
  ['message', 'away', 'usual', { sounds: 'message', shown: 'sam · Neighbours: Soup?', unread: 1 }],
  ['message', 'away', 'muted', {}],
  ['message', 'away', 'mentions only', { unread: 1 }],
  ['mention', 'reading', 'usual', { sounds: 'mention' }],
  ['mention', 'above', 'usual', { sounds: 'mention', unread: 1 }],
  [
    'mention',
    'away',
    'muted',
    { sounds: 'mention', shown: 'sam mentioned you · Neighbours: @maya Soup?', unread: 1 },
  ],
  ['own message on the phone', 'away', 'usual', {}],
  ['poll', 'away', 'usual', { sounds: 'message', shown: 'sam · Neighbours: 📊 Soup?', unread: 1 }],
  [
    'newcomer',
    'away',
    'usual',
    { sounds: 'notify', shown: 'kofi · Neighbours: Joined the server', unread: 1 },
  ],
  ['direct message', 'reading', 'usual', {}],
  ['direct message', 'above', 'usual', { unread: 1 }],
  ['direct message', 'above', 'muted', {}],
  ['direct message', 'away', 'mentions only', { sounds: 'message', shown: 'sam: Soup?', unread: 1 }],
  ['voice invite', 'away', 'usual', { sounds: 'message', shown: 'sam: Invited you to Lounge', unread: 1 }],
  ['den invite', 'away', 'usual', { sounds: 'message', shown: "sam: Invited you to sam's room", unread: 1 }],
  [
    'buzz',
    'away',
    'usual',
    { sounds: 'buzz', shown: "sam buzzed you!: 🔔 They're waiting for you", unread: 1 },
  ],
  [
    'planned event',
    'away',
    'usual',
    { sounds: 'notify', shown: 'New event · Neighbours: Soup in the kitchen' },
  ],
  ['message', 'away', 'Sam blocked', {}],
  ['planned event', 'away', 'Sam blocked', {}],
])(
  'has the right sound, notification and unread count: %s, %s, %s',
  async (event, place, setting, { sounds = '', shown: notice = '', unread = 0 }) => {
    const { useChat, useSocial, useSettings, setVisibleConversation, pingHub } = page;
    // Adds up the channel and the conversation, so a case needn't say where its event arrives.
    // Both are emptied first, which makes the sum the count for this event alone.
    const unreadNow = () =>
      (useChat.getState().unread[sofa] ?? 0) + (useSocial.getState().unread[convo] ?? 0);
    window.dispatchEvent(new Event('focus'));
    setVisibleConversation(convo);
    // Each call returns a function that takes the mark back, which is how the end goes out of view
    // again.
    const goToEnd = () => [
      useChat.getState().markEndVisible(sofa),
      useSocial.getState().markEndVisible(convo),
    ];
    const leaveEnds = goToEnd();
    // Clears what earlier cases left unread. Otherwise their messages would be counted here too.
    await Promise.all([
      useChat.getState().markChannelAsRead(sofa),
      useSocial.getState().markConvoSeen(convo),
    ]);
    useSettings.getState().update({ notifyMentionsOnly: false, mutedChannels: [] });
    await SETTINGS[setting]();

    const isOpen = place === 'reading' || place === 'above';
    // For `reading` and `above`, the channel is active and the direct conversation stays visible,
    // so both kinds of message find their conversation open. For the other places, neither is.
    useChat.getState().setActiveChannel(isOpen ? sofa : null);
    if (!isOpen) setVisibleConversation(null);
    if (place === 'above') for (const leave of leaveEnds) leave();
    const shown = desktopNotifications();
    // Comes after `desktopNotifications()`, and only `away` goes without it.
    if (place !== 'away') window.dispatchEvent(new Event('focus'));
    // Emptied as late as possible, so that no sound from the preparation is counted.
    played = [];
    await EVENTS[event]();
    // Waits for an answer from the hub, to let the effects of the event arrive first. Without it,
    // a case that expects silence could pass merely because nothing had come yet.
    await pingHub();
    // The names are joined, so a second sound fails the case as well: two would read
    // `message,notify`.
    expect({ played: played.join(), shown: shown.join() }).toEqual({ played: sounds, shown: notice });
    await vi.waitFor(() => expect(unreadNow()).toBe(unread));
    // Scrolling to the end of the open conversation marks the message as read.
    goToEnd();
    // A direct message that arrived while Maya was `above` goes from 1 to 0. With the conversation
    // closed, the same call must leave the count as it was.
    expect(unreadNow()).toBe(isOpen ? 0 : unread);
  },
);
