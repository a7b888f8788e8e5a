// @vitest-environment happy-dom
import type { ComponentType } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { addOtherPerson, closePage, openPage, signUp } from '#core/testing/page.ts';
import { click, fill, render, unmount, waitForText } from '#core/testing/screen.ts';
import { ROLE_TEMPLATES } from '#rules/roleTemplates.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { openRoomHub, type Person, sendRequest } from '../../localserver/testPerson.ts';

/**
 * The tests use two routes to this server. The page goes through `connection`, which can lose
 * responses, while theo and `get` talk to the server directly, so they still see what it stored.
 */
let server: LocalServer;
let connection: FaultyConnection;
let theo: Person;
let serverId: string;
let channelId: string;

// The order is fixed: the connection needs the server, the page needs the connection, and the
// accounts must exist before servers and channels can be read. The chat connects last, once the
// page knows its servers.
beforeEach(async () => {
  document.documentElement.dataset.motion = 'reduce';
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  openPage(connection);
  await signUp(server, 'maya');
  theo = await addOtherPerson(server, 'theo');
  const { api } = await import('#core/requests/api.ts');
  // Takes the first server in maya's list, and the next line its first text channel. The defaults
  // only satisfy the types.
  [{ id: serverId } = { id: '' }] = await api.servers();
  channelId = (await api.serverChannels(serverId)).find(({ type }) => type === 'Text')?.id ?? '';
  const { serverList } = await import('#core/servers/servers.ts');
  await serverList.reload();
  await connect();
});
afterEach(async () => {
  unmount();
  await closePage(server);
  await connection.close();
});

/**
 * Waits for the connection because some forms send through the hub, and a message sent too early
 * would test something else.
 */
async function connect(): Promise<void> {
  const { useChat } = await import('#core/messages/chat.ts');
  useChat.getState().start();
  await vi.waitFor(() => expect(useChat.getState().connected).toBe(true));
}

/** Sends a GET request directly to the server, not over the faulty connection. */
async function get(path: string) {
  // Uses the page's own access token, so the answer holds what maya may see.
  const { getAccessToken } = await import('#core/requests/session/tokens.ts');
  return (await sendRequest(server, 'GET', path, undefined, getAccessToken() ?? '')).body;
}

/** Loses the response to the next POST request. Responses to earlier GET requests still arrive. */
function loseAnswerOfNextPost(): void {
  // Keeps the page's current `fetch`, so that it can be put back when the POST request comes.
  const next = globalThis.fetch;
  vi.stubGlobal('fetch', (url: string, options?: RequestInit) => {
    // Ignore requests from pages of earlier tests, which are still open.
    if (options?.method === 'POST' && url.startsWith(`${connection.origin}/api/`)) {
      // The original `fetch` is restored first, so this happens once. Responses are then switched
      // off before the request is sent on, so the request arrives at the server but its answer
      // does not get back.
      vi.stubGlobal('fetch', next);
      connection.loseAnswers();
    }
    return next(url, options);
  });
}

/** Clicks the button until `isDone` returns true. The first click may only detect that the connection is back. */
async function pressUntil(isDone: () => boolean | undefined, button: string): Promise<void> {
  // The condition is checked before each click, so a form that is already done gets no extra
  // click, which could send its contents a second time. There is no limit on the number of clicks:
  // if the form never finishes, the test runs into its timeout.
  while (!isDone()) {
    await click(button);
    // A form may need a moment to become busy. Without this pause, `waitForAnswers` could pass
    // before the request has begun.
    await wait(300);
    await waitForAnswers();
  }
}

/**
 * Also passes if nothing has become busy yet, so call it only after sending has had time to start.
 */
const waitForAnswers = () =>
  vi.waitFor(() => expect(document.querySelector('[aria-busy="true"]')).toBeNull());

/**
 * Returns a function, so the field is looked up again on each check. A missing field gives
 * undefined, which is not equal to '', so a form that has gone does not count as emptied.
 */
const isEmpty = (label: string) => () =>
  document.querySelector<HTMLInputElement>(`[aria-label="${label}"]`)?.value === '';
const hasText = (text: string) => () => document.body.textContent?.includes(text) === true;

/**
 * A form shows that it is done either by calling `onClose` or through `isDone`. `open` must be
 * called before `write` and `made`, because one entry replaces both of them while it opens.
 */
type Form = {
  /** Returns the form's view, which calls `onClose` if it closes after sending. */
  open(onClose: () => void): Promise<ComponentType>;
  /**
   * Called again for the second round, so it must also work on a form that was rendered anew.
   */
  write(): Promise<void>;
  readonly button: string;
  /** Returns true if the form shows that its contents were sent. Missing if the form closes instead. */
  isDone?: () => boolean;
  /** True if the form sends through the hub instead of with an HTTP request. */
  readonly usesHub?: true;
  /** True if the form checks by itself whether its contents have arrived, without another click. */
  readonly recovers?: true;
  /** Returns the server's records of the kind that the form creates. */
  made(): Promise<readonly unknown[]>;
};

/**
 * The default is there for the type checker, which can't know that the list has a first template.
 */
const [template = { name: '', desc: '' }] = ROLE_TEMPLATES;

const FORMS: Readonly<Record<string, Form>> = {
  'a reminder': {
    async open(onClose) {
      // Theo writes the message over his own hub, so the dialog has a real message to remind of.
      await theo.hub.invoke('SendMessage', channelId, 'Soup at eight', null, null);
      const [message] = await get(`/api/channels/${channelId}/messages`);
      const { default: RemindDialog } = await import('#chat/tools/RemindDialog.tsx');
      return () => <RemindDialog message={message} onClose={onClose} />;
    },
    write: async () => undefined,
    button: 'In 1 hour',
    isDone: hasText('Reminder set'),
    made: () => get('/api/me/reminders'),
  },
  'a poll': {
    async open(onClose) {
      const { ConversationContext } = await import('#chat/conversationContext.ts');
      const { getChannelAppearance } = await import('#chat/ChannelChat.tsx');
      const { default: NewPoll } = await import('#chat/polls/NewPoll.tsx');
      const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
      const conversation = getChannelConversation(channelId);
      await conversation.open();
      const open = { conversation, appearance: getChannelAppearance({ name: 'sofa', backgroundUrl: null }) };
      return () => (
        <ConversationContext value={open}>
          <NewPoll onSend={() => undefined} onClose={onClose} />
        </ConversationContext>
      );
    },
    async write() {
      await fill('Question', 'What for lunch?');
      await fill('Option 1', 'Soup');
      await fill('Option 2', 'Cake');
    },
    button: 'Create poll',
    usesHub: true,
    // Polls are stored as messages, so ordinary messages in the channel are left out of the count.
    made: async () =>
      (await get(`/api/channels/${channelId}/messages`)).filter(({ poll }: { poll: unknown }) => poll),
  },
  'a sticky note': {
    async open() {
      const { api } = await import('#core/requests/api.ts');
      // The two requests go both ways, maya's through the page and theo's from his own session,
      // before the profile is read.
      await api.sendFriendRequest('theo');
      await theo.request('POST', '/api/friends/request', { userName: 'maya' });
      const { ProfileExtrasSection } = await import('#parts/profile/card/ProfileExtrasSection.tsx');
      const { useProfileExtras } = await import('#core/people/useProfileExtras.ts');
      return () => {
        // `extras` is missing until the profile has loaded, and until then nothing is rendered.
        const { extras, reload } = useProfileExtras(theo.id);
        return extras && <ProfileExtrasSection userId={theo.id} extras={extras} reload={reload} />;
      };
    },
    write: () => fill('Sticky note text', '❤️'),
    button: 'Stick it',
    isDone: isEmpty('Sticky note text'),
    made: async () => (await get(`/api/profiles/${theo.id}`)).notes,
  },
  'an idea': {
    async open(onClose) {
      const { NewIdeaForm } = await import('#ideas/NewIdeaForm.tsx');
      return () => <NewIdeaForm onClose={onClose} />;
    },
    write: () => fill('Title', 'Porch swing'),
    button: 'Post suggestion',
    made: async () => (await get('/api/suggestions')).items,
  },
  'a role': {
    async open() {
      const { RolesPanel } = await import('#settings/server/roles/RolesPanel.tsx');
      return () => <RolesPanel serverId={serverId} />;
    },
    // This click only leads to the templates. Clicking a template creates the role, and its label
    // is the name followed directly by the description, because `textContent` joins them without a
    // space.
    write: () => click('Create Role'),
    button: `${template.name}${template.desc}`,
    isDone: hasText('Edit Role'),
    // Roles that the server already has are included, which does no harm because the test
    // subtracts the count from before.
    made: () => get(`/api/servers/${serverId}/roles`),
  },
  'a category': {
    async open() {
      const { ChannelOrganizer } = await import('#settings/server/channels/ChannelOrganizer.tsx');
      return () => <ChannelOrganizer serverId={serverId} />;
    },
    write: () => fill('New category name', 'Evenings'),
    button: 'Create category',
    isDone: isEmpty('New category name'),
    made: () => get(`/api/servers/${serverId}/categories`),
  },
  'a word in a 3D room': {
    // Opens a room with both people in it: maya through the page's session and theo through a room
    // hub of his own. `write` and `made` need that session and that hub, so they are assigned
    // here. This relies on `this`, so the test must call `open` as a method of the entry.
    async open() {
      const { api } = await import('#core/requests/api.ts');
      const { id } = await api.createChannel(serverId, 'Fireside', 'Voice');
      await api.updateChannel(serverId, id, { roomTheme: 'Lounge' });
      const { createLoungeSession } = await import('#rooms/session/createLoungeSession.ts');
      const nothing = () => undefined;
      const callbacks = { status: nothing, count: nothing, exit: nothing };
      const { id: userId } = await api.me();
      const session = createLoungeSession({ channelId: id, userId, ...callbacks });
      await session.start();
      const { hub } = await openRoomHub(server, theo);
      await hub.invoke('Join', id);
      // The history is read over theo's hub, which doesn't go through the faulty connection, so it
      // can be counted while maya's responses are lost.
      this.made = () => hub.invoke('GetRoomChatHistory', 1_000);
      const { RoomChatPanel } = await import('#rooms/chat/RoomChatPanel.tsx');
      const people = new Map();
      // `waitFor` repeats the call for as long as it throws, for up to 15 seconds. This matters
      // most in the second round, when the connection has just come back.
      this.write = async () => {
        // Wait until the page has joined the room again.
        await vi.waitFor(() => session.ownChatSince(0), 15_000);
        await fill('Say something to the room', 'ok');
      };
      return () => (
        <RoomChatPanel roomId={id} session={session} messages={[]} usersById={people} userId={userId} />
      );
    },
    write: async () => undefined,
    button: 'Send room message',
    isDone: isEmpty('Say something to the room'),
    usesHub: true,
    recovers: true,
    made: async () => [],
  },
};

// The first round loses the response, mends the connection and retries, and must end with one
// record. The second round enters the same contents on purpose and must end with two. Together
// they show that a retry is told apart from a new wish by the attempt and not by its contents.
test.each(Object.keys(FORMS))(
  'retrying %s after a lost response does not create a second one, but filling in the form again does',
  async kind => {
    const form = FORMS[kind] as Form;
    let isClosed = false;
    const View = await form.open(() => {
      isClosed = true;
    });
    // Records that exist already are subtracted. If the server has 2 roles, `before` is 2, and a
    // third role makes `count` return 1.
    const before = (await form.made()).length;
    const count = async () => (await form.made()).length - before;
    // A form without `isDone` gives undefined while it is open, so the check for "not done" below
    // uses `toBeFalsy`.
    const isDone = () => isClosed || form.isDone?.();
    // Forgets the earlier closing and renders the form anew, so the second round can't be taken as
    // done because of the first.
    const write = () => {
      isClosed = false;
      render(View);
      return form.write();
    };
    await write();
    // A form that uses the hub sends no POST request to wait for, so its responses are lost from
    // this moment on. For the others, only the POST request triggers the loss, so lists they load
    // before it still arrive.
    if (form.usesHub) connection.loseAnswers();
    else loseAnswerOfNextPost();
    await click(form.button);
    // The server has stored the record although the page has no answer. Without this check, the
    // request itself might have been lost, and a retry would then be harmless.
    await vi.waitFor(async () => expect(await count()).toBe(1));
    // The form may have closed or cleared its fields early. Wait until it restores them.
    if (!form.recovers) await vi.waitFor(() => expect(isDone()).toBeFalsy());
    connection.mend();
    // A form that recovers gets no click here, because a click would hide it if the form failed to
    // check by itself.
    if (form.recovers) await vi.waitFor(() => expect(isDone()).toBe(true));
    else await pressUntil(isDone, form.button);
    // The retry must have led to the same record. If the server had treated it as new, the count
    // would be 2.
    expect(await count()).toBe(1);

    // The contents are the same as before, yet this must create a second record, since the first
    // one was confirmed.
    await write();
    await click(form.button);
    await vi.waitFor(() => expect(isDone()).toBe(true));
    await vi.waitFor(async () => expect(await count()).toBe(2));
  },
);

// These two forms close when they are done, so here `onClose` alone shows success. The form is
// removed between the two attempts, so what marks them as the same must outlive the component.
test.each(['a poll', 'an idea'])(
  'if the response gets lost, the form is closed and %s is sent again, the server has only one of them',
  async kind => {
    const form = FORMS[kind] as Form;
    const onClose = vi.fn();
    const View = await form.open(onClose);
    const before = (await form.made()).length;
    const count = async () => (await form.made()).length - before;
    render(View);
    await form.write();
    if (form.usesHub) connection.loseAnswers();
    else loseAnswerOfNextPost();
    await click(form.button);
    await vi.waitFor(async () => expect(await count()).toBe(1));
    // Responses work again before the form is closed, but nothing is sent again until the click
    // after reopening.
    connection.mend();
    // Wait until the form knows that sending failed.
    await waitForText(form.button);
    await waitForAnswers();
    unmount();
    // `write` is not called again, so the reopened form has to bring back the contents that could
    // not be confirmed.
    render(View);
    // The loop ends when the form closes, which shows that the page has at last received an
    // answer. The server must still have one record.
    await pressUntil(() => onClose.mock.calls.length > 0, form.button);
    expect(await count()).toBe(1);
  },
);
