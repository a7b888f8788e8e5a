// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { combineStops } from '#core/listeners.ts';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';

// Runs the whole cycle of starting, receiving and stopping twice on one page. A subscription left
// over from the first round would show in the second as a count that is too high.
test('after signing out and in again on the same page, everything updates live again, and no message counts twice', async () => {
  const server = await openPageOf('maya');
  // These modules are imported only after the page has been opened, so whatever they read while
  // loading comes from that page.
  const { api } = await import('#core/requests/api.ts');
  const { stopHub } = await import('#core/hub/chatHub.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { usePresence } = await import('#core/people/presence.ts');
  const { findServerOfChannel } = await import('#core/servers/serverLists.ts');
  const { startClient } = await import('./startClient.ts');
  const { events, startEvents } = await import('#core/servers/events.ts');
  const all = [
    (await import('#core/servers/servers.ts')).serverList,
    events,
    (await import('#core/servers/bots.ts')).bots,
    (await import('#core/people/friends.ts')).friends,
    (await import('#core/people/friends.ts')).friendRequests,
    (await import('#core/people/blocks.ts')).blocks,
    (await import('#core/messages/conversations.ts')).conversations,
    (await import('#core/suggestions/suggestions.ts')).ideas,
  ];
  /** The data that the page has loaded for its user. */
  const known = () => all.map(kept => kept.now());
  const sam = await addOtherPerson(server, 'sam');
  const { id: house } = await api.createServer('House', '#ff8552');
  await sam.request('POST', '/api/servers/join', { code: (await api.createServerInvite(house)).code });
  const channel = (await api.serverChannels(house)).find(({ type }) => type === 'Text')?.id ?? '';
  const conversation = (await api.openDm(sam.id)).id;

  // The first unread message says that Sam has joined.
  let unread = 1;
  // `unread` goes from 1 to 2 in the first round and from 2 to 3 in the second. If the second
  // message were counted twice, the channel would reach 4.
  for (const text of ['first', 'second']) {
    const end = combineStops([startClient(), startEvents()]);
    // Nothing is sent until the other person is online, the channel's server is known and the
    // earlier count has arrived, so the increase afterwards comes from this round's message.
    await vi.waitFor(() => expect(usePresence.getState().online).toContain(sam.id));
    await vi.waitFor(() => expect(findServerOfChannel(channel)).toBe(house));
    await vi.waitFor(() => expect(useChat.getState().unread[channel]).toBe(unread));
    await useChat.getState().join(channel);
    await sam.hub.invoke('SendMessage', channel, text, null, null);
    await sam.hub.invoke('SendDirectMessage', conversation, text, null, null);
    unread += 1;
    await vi.waitFor(() => expect(useChat.getState().unread[channel]).toBe(unread));
    // The conversation has no joining message, so its count is one lower: 1 after the first round
    // and 2 after the second.
    await vi.waitFor(() => expect(useSocial.getState().unread[conversation]).toBe(unread - 1));
    expect(known()).not.toContain(undefined);
    // From here on the page must forget what it loaded, so that the next round has to load it
    // again.
    end();
    // `end` also calls `stopHub` but drops its promise, so the test calls it again to have
    // something to wait for.
    await stopHub();
    // The set folds equal values together, so it equals a set of just `undefined` only if each of
    // the lists has been emptied.
    expect(new Set(known())).toEqual(new Set([undefined]));
  }
  await closePage(server);
});
