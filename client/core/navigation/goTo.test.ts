// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { addOtherPerson, closePage, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
beforeEach(async () => {
  // Each test gets its own page, signed in as maya. Other people are added to this same server.
  server = await openPageOf('maya');
});
afterEach(() => closePage(server));

test('opens a conversation or calls the other person only if the user has not moved on while it loaded', async () => {
  const { api } = await import('../requests/api.ts');
  const { conversations } = await import('../messages/conversations.ts');
  const { useSocial } = await import('../messages/social.ts');
  const { useDirectCalls } = await import('../people/directCalls.ts');
  const { useNavigation } = await import('./navigation.ts');
  const { registerScreens } = await import('./screens.ts');
  const { callPerson, openDmWith } = await import('./goTo.ts');
  registerScreens({ home: () => null } as unknown as Parameters<typeof registerScreens>[0]);
  const sam = await addOtherPerson(server, 'sam');
  // Opened before the interception below, so this request is not delayed. The later requests for
  // the same person are expected to give this same conversation id.
  const { id: conversationId, user: friend } = await api.openDm(sam.id);
  const start = vi.fn();
  // `callPerson` reads `start` from the store at the moment of the call, so the mock records the
  // calls.
  useDirectCalls.setState({ start });

  const begin = [() => callPerson(friend, { video: false }), () => openDmWith(friend.id)];
  // The interception looks up `goOn` at every request. Replacing it later therefore ends the
  // moving away without a second interception.
  const late = { goOn: () => useNavigation.getState().showChannel('kitchen') };
  // The user moves after the server has answered but before the app gets the answer. This is the
  // gap in which `openDmIfStillHere` must notice the change and return null.
  intercept('/api/dms', async send => {
    const answer = await send();
    late.goOn();
    return answer;
  });
  for (const ask of begin) {
    useNavigation.setState({ homeView: true, selectedChannelId: null });
    conversations.replace([]);
    await ask();
    // `showChannel` has set `homeView` to false. It would be true again if `openDmWith` had gone
    // on, and `activeId` would be set if either function had.
    expect([useNavigation.getState().homeView, useSocial.getState().activeId]).toEqual([false, null]);
  }
  expect(start).not.toHaveBeenCalled();

  late.goOn = () => undefined;
  for (const ask of begin) {
    // On phones, a conversation that is selected while only the list is visible would count as read without being seen.
    useNavigation.setState({ mobileDetail: false });
    await ask();
    // `openDmWith` doesn't wait for `goToConversation`. The check can come right after it because
    // a conversation that is already listed is opened in the same step, without a reload.
    expect(useNavigation.getState().mobileDetail).toBe(true);
  }
  // Of the four runs, only the second `callPerson` may call. `openDmWith` opens the conversation
  // without a call.
  expect(start).toHaveBeenCalledExactlyOnceWith({
    conversationId,
    other: friend,
    video: false,
  });
  // `homeView` was still false from the first loop. `callPerson` doesn't change it, so the true
  // comes from `openDmWith`, which ran last.
  expect([useNavigation.getState().homeView, useSocial.getState().activeId]).toEqual([true, conversationId]);
});

test('opens only the second conversation if the user clicks two people in quick succession', async () => {
  const { conversations } = await import('../messages/conversations.ts');
  const { useSocial } = await import('../messages/social.ts');
  const { openDmWith } = await import('./goTo.ts');
  const [ada, otis] = [await addOtherPerson(server, 'ada'), await addOtherPerson(server, 'otis')];
  // Both requests start before either is answered. The second start makes the first one outdated,
  // so the order in which the answers arrive doesn't matter.
  await Promise.all([openDmWith(ada.id), openDmWith(otis.id)]);
  const open = conversations.now()?.find(({ id }) => id === useSocial.getState().activeId);
  expect(open?.user.id).toBe(otis.id);
});

test('shows different errors for a lost connection and for a person who cannot be messaged', async () => {
  const { openDmWith } = await import('./goTo.ts');
  const callback = vi.fn();
  vi.stubGlobal('alert', callback);
  const stranger = (await addOtherPerson(server, 'sam')).id;
  // `fetch` rejects with a TypeError when it gets no response, so this stands for a lost
  // connection.
  intercept('/api/dms', () => Promise.reject(new TypeError('Failed to fetch')));
  await openDmWith(stranger);
  intercept('/api/dms', async () => Response.json({ error: 'No.' }, { status: 403 }));
  await openDmWith(stranger);
  // The second text is the app's own. The server's 'No.' is not shown, because a refusal gets a
  // fixed explanation.
  expect(callback.mock.calls).toEqual([
    ['Could not open this direct message. Cannot reach the Quorvel server.'],
    ['Could not open this direct message. You must be friends or share a server.'],
  ]);
});

test('a notification opens a new conversation, or shows a toast if the conversation was deleted', async () => {
  const { conversations } = await import('../messages/conversations.ts');
  const { useSocial } = await import('../messages/social.ts');
  const { useToastMessage } = await import('../notifications/toastMessage.ts');
  const { navigateTo } = await import('./goTo.ts');
  const { useNavigation } = await import('./navigation.ts');
  const open = () => useSocial.getState().activeId;
  const sam = await addOtherPerson(server, 'sam');
  const { user: maya } = (await import('../session/auth.ts')).useAuth.getState();
  // The missing conversation must give the same result after a fresh load of the list and after
  // `forget`. In both cases `openListed` reloads before it decides that the target is gone.
  for (const begin of [conversations.reload, conversations.forget]) {
    await begin();
    navigateTo({ type: 'dm', conversationId: 'gone' });
    // `navigateTo` returns nothing to wait for, so the test polls until the toast appears.
    await vi.waitFor(() =>
      expect(useToastMessage.getState().message?.title).toBe('That conversation is no longer available'),
    );
    expect([useNavigation.getState().homeView, open()]).toEqual([false, null]);
    // Without this, the second round would pass at once on the toast of the first.
    useToastMessage.setState({ message: null });
  }
  // Sam creates the conversation with a request of his own, so this page has not opened it itself.
  // If its list lacks the new id, `openListed` finds it by reloading.
  const { id: conversationId } = (await sam.request('POST', '/api/dms', { userId: maya?.id })).body;
  navigateTo({ type: 'dm', conversationId });
  await vi.waitFor(() => expect(open()).toBe(conversationId));
});
