// @vitest-environment happy-dom
import type { ComponentType } from 'react';
import { expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import type { Message } from '#core/messages/conversation.ts';
import { addOtherPerson, delayRequests, intercept } from '#core/testing/page.ts';
import {
  click,
  fill,
  findField,
  openPageForEach,
  render,
  unmount,
  waitForText,
} from '#core/testing/screen.ts';

/**
 * This is a function and not the server itself. Call it inside a test, as the last one does with
 * `server()`.
 */
const server = openPageForEach('maya');

const nothing = () => undefined;

/**
 * The hook is called inside the returned component because React allows hooks only during
 * rendering. The table below and the test about a late response both use this function.
 */
async function emailForm(): Promise<ComponentType> {
  const { EmailForm, useEmailForm } = await import('#settings/account/EmailForm.tsx');
  return () => <EmailForm form={useEmailForm()} />;
}

/**
 * `open` prepares the records and returns the view, and `write` brings the view to the point where
 * `button` can be clicked. Both run while requests still work, so they may talk to the server.
 * `button` also names the test.
 */
type Form = {
  open(): Promise<ComponentType>;
  write(): Promise<void>;
  readonly button: string;
};

const FORMS: readonly Form[] = [
  {
    open: emailForm,
    write: () => fill('Email', 'maya@porch.example'),
    button: 'Update email',
  },
  {
    async open() {
      const { PasswordForm, usePasswordForm } = await import('#settings/account/PasswordForm.tsx');
      return () => <PasswordForm form={usePasswordForm()} />;
    },
    async write() {
      // Both fields for the new password get the same text, so that a mismatch can't stop the form
      // before it sends its request.
      await fill('Current password', 'porch-light');
      await fill('New password', 'garden-light');
      await fill('Confirm new password', 'garden-light');
    },
    button: 'Update password',
  },
  {
    async open() {
      const { MfaSettings } = await import('#settings/account/MfaSettings.tsx');
      return MfaSettings;
    },
    async write() {
      // The code field is filled in only after this click. Whatever the click requests is still
      // answered, because the test replaces `fetch` after `write` has finished.
      await click('Set up authenticator');
      await fill('Enter the 6-digit code from the app', '123456');
    },
    button: 'Verify and enable',
  },
  {
    async open() {
      const { default: SuggestionsBoard } = await import('#ideas/SuggestionsBoard.tsx');
      return () => <SuggestionsBoard onClose={nothing} />;
    },
    async write() {
      await click('New idea');
      await fill('Title', 'Porch swing');
    },
    button: 'Post suggestion',
  },
  {
    async open() {
      const { api } = await import('#core/requests/api.ts');
      const { ideas } = await import('#core/suggestions/suggestions.ts');
      // The form edits an existing idea, so one is created first. `ideas` must be reloaded before
      // `now()` is read, since creating it through `api` is a separate call.
      await api.createSuggestion('Porch swing', '', []);
      await ideas.reload();
      const [item] = ideas.now()?.items ?? [];
      const { RoadmapForm } = await import('#ideas/RoadmapForm.tsx');
      // If the list came back empty, this renders nothing and `write` finds no field to fill in,
      // so the test fails there.
      return () => item && <RoadmapForm item={item} />;
    },
    write: () => fill('Status note', 'In spring'),
    button: 'Save',
  },
  {
    async open() {
      const { watchApi } = await import('#watch/watchApi.ts');
      const { CollectionForm } = await import('#watch/collections/CollectionForm.tsx');
      // This stands between the form and the server: the form calls `onSave`, and this sends the
      // request that the test makes fail. Saving without a request would leave the test waiting
      // for `send`.
      const save = (changes: { name?: string }) => watchApi.create(changes.name ?? '', '');
      return () => <CollectionForm title="New" onSave={save} onSaved={nothing} onClose={nothing} />;
    },
    write: () => fill('Name', 'Rainy days'),
    button: 'Save collection',
  },
  {
    open: async () => (await import('#home/friends/AddFriend.tsx')).AddFriend,
    write: () => fill("Friend's username", 'theo'),
    button: 'Send request',
  },
  {
    async open() {
      const { useAuth } = await import('#core/session/auth.ts');
      const { default: GuestbookDialog } = await import('#den/panels/guestbook/GuestbookDialog.tsx');
      // The dialog shows the guestbook of the signed-in user, read once when the form is opened.
      const ownerId = useAuth.getState().user?.id ?? '';
      return () => <GuestbookDialog ownerId={ownerId} version={0} onClose={nothing} />;
    },
    write: () => fill('Note', 'What a lamp!'),
    button: 'Leave it',
  },
  {
    async open() {
      const { DmBackgroundControl } = await import('#chat/direct/DmBackgroundControl.tsx');
      return () => <DmBackgroundControl conversationId="sam" hasBackground />;
    },
    // The button that removes the background is clicked after this one, so this click has to
    // reveal it.
    write: () => click('Chat background'),
    button: 'Remove background',
  },
  {
    async open() {
      const { api } = await import('#core/requests/api.ts');
      // The editor needs a complete role. It is read back from the server's list by its name,
      // because the result of `createRole` is not used here.
      const { id } = await api.createServer('Porch', '#3f8f6a');
      await api.createRole(id, { name: 'Baker', color: null, permissions: 0 });
      const role = (await api.serverRoles(id)).find(({ name }) => name === 'Baker');
      const { RoleEditor } = await import('#settings/server/roles/RoleEditor.tsx');
      return () => role && <RoleEditor role={role} serverId={id} members={[]} onBack={nothing} />;
    },
    // "Delete role" is clicked twice, here and then by the test as `button`. Only the second click
    // happens after `fetch` was replaced, so that is the one that has to send the request.
    write: () => click('Delete role'),
    button: 'Delete role',
  },
  {
    async open() {
      const { watchApi } = await import('#watch/watchApi.ts');
      // The collection must be shared before the tab opens, or there would be no link to revoke.
      // `opening` points the tab at this collection.
      const list = await watchApi.create('Rainy days', '');
      await watchApi.update(list, { shared: true });
      const { MyCollectionsTab } = await import('#watch/collections/MyCollectionsTab.tsx');
      const { useWatchLibrary } = await import('#watch/library/useWatchLibrary.ts');
      return () => (
        <MyCollectionsTab library={useWatchLibrary()} opening={{ id: list.id }} onDiscover={nothing} />
      );
    },
    // Nothing is typed here. Waiting for this text makes sure that the shared collection is on the
    // screen before its button is clicked.
    write: () => waitForText('SHARED COLLECTION'),
    button: 'Revoke shared link',
  },
  {
    async open() {
      const { useServers } = await import('#core/servers/servers.ts');
      const { createEvent, events } = await import('#core/servers/events.ts');
      // The server is created and selected through the store, so it is the open server while the
      // event is created and loaded. The test deselects it again before the failure.
      const { id } = await useServers.getState().create('Porch', '#3f8f6a');
      useServers.getState().select(id);
      // The start is 86,400,000 ms, or 24 hours, from now, so the event is still to come and can
      // be cancelled.
      const soup = await createEvent(id, {
        name: 'Soup',
        description: '',
        locationType: 'External',
        channelId: null,
        externalLocation: 'The porch',
        startTime: new Date(Date.now() + 86_400_000).toISOString(),
        frequency: 'DoesNotRepeat',
        coverImageUrl: null,
      });
      // The modal is given only the event's id, so the list of events has to contain the new event
      // before the modal opens.
      await events.reload();
      const { default: EventsModal } = await import('#events/EventsModal.tsx');
      return () => <EventsModal eventId={soup.id} onClose={nothing} />;
    },
    write: () => click('More'),
    button: 'Cancel event',
  },
  {
    async open() {
      const { BlockForm } = await import('#admin/tabs/blocked/BlockForm.tsx');
      // `run` receives the form's request as a function and calls it at once with a fixed
      // argument, so the click leads straight to the request.
      return () => <BlockForm run={call => call('session')} onBlocked={nothing} />;
    },
    write: () => fill('Address or range', '203.0.113.7'),
    button: 'Block',
  },
  {
    async open() {
      const { watchApi } = await import('#watch/watchApi.ts');
      // The dialog shows a collection by its share token, which exists only after sharing. The
      // entry is added so that `write` has a title to wait for.
      const list = await watchApi.create('Rainy days', '');
      await watchApi.add(list.id, 'movie', null, 'The Long Soup', []);
      const { shareToken } = await watchApi.update(list, { shared: true });
      const { default: SharedListDialog } = await import('#watch/dialog/SharedListDialog.tsx');
      return () => <SharedListDialog token={shareToken ?? ''} onClose={nothing} />;
    },
    write: () => waitForText('The Long Soup'),
    button: 'Save to mine',
  },
  {
    async open() {
      const { default: ReportDialog } = await import('#workspace/dialogs/ReportDialog.tsx');
      const target = { kind: 'user', userId: 'sam', who: 'sam' } as const;
      return () => <ReportDialog target={target} onClose={nothing} />;
    },
    async write() {
      await waitForText('What is wrong?');
      // Picks the first reason in the document. The text above is awaited first because `?.` would
      // silently skip the click if the choices were not there yet.
      document.querySelector<HTMLElement>('[type=radio]')?.click();
    },
    button: 'Send report',
  },
  {
    async open() {
      const { default: RemindDialog } = await import('#chat/tools/RemindDialog.tsx');
      // Only the id is set, and the cast hides the missing fields from the type checker.
      return () => <RemindDialog message={{ id: 7 } as Message} onClose={nothing} />;
    },
    // The form has nothing to fill in, since each choice of time is a button that sends at once.
    write: async () => undefined,
    button: 'In 1 hour',
  },
  {
    async open() {
      const { ConversationContext } = await import('#chat/conversationContext.ts');
      const { getChannelAppearance } = await import('#chat/ChannelChat.tsx');
      const { default: ScheduledList } = await import('#chat/later/ScheduledList.tsx');
      const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
      const appearance = getChannelAppearance({ name: 'sofa', backgroundUrl: null });
      // The planned message is due 60,000 ms, or one minute, from now. It exists only in this
      // object and not on the server, which is enough because the request to cancel it never gets
      // there.
      const sendAt = new Date(Date.now() + 60_000).toISOString();
      const planned = { id: '7', channelId: 'sofa', content: 'Dinner!', sendAt };
      return () => (
        <ConversationContext value={{ conversation: getChannelConversation('sofa'), appearance }}>
          <ScheduledList items={[planned]} onChanged={async () => undefined} onWrite={nothing} />
        </ConversationContext>
      );
    },
    write: async () => undefined,
    button: 'Cancel scheduled message: Dinner!',
  },
  {
    async open() {
      const { useAuth } = await import('#core/session/auth.ts');
      const { denApi } = await import('#den/denApi.ts');
      const { default: RecordPlayerDialog } = await import('#den/panels/music/RecordPlayerDialog.tsx');
      // The dialog lists tracks from the server, so one is uploaded first. The "1" in the label
      // that `write` clicks is the number of uploads, and "Slow Tide" in `button` is the file name
      // without its extension. `OggS` is the marker at the start of Ogg files.
      await denApi.uploadDenTrack(new File(['OggS and then some'], 'Slow Tide.ogg'));
      const ownerId = useAuth.getState().user?.id ?? '';
      return () => <RecordPlayerDialog ownerId={ownerId} owner version={0} onClose={nothing} />;
    },
    write: () => click('💿 Uploaded tracks 1'),
    button: 'Remove Slow Tide',
  },
];

// The order matters: the form is opened and filled in while requests work, then requests are made
// to hang, the button is clicked, the form is removed, and only then does the request fail. So the
// code that reports the failure can't rely on the form still being there.
test.each(FORMS)('shows a failure after the form was closed: $button', async form => {
  const { useToastMessage } = await import('#core/notifications/toastMessage.ts');
  const { useServers } = await import('#core/servers/servers.ts');
  render(await form.open());
  await form.write();
  let fail: () => void = nothing;
  // The executor runs at once, so `fail` is the real function by the time it is called. Until then
  // the promise stays pending. A `TypeError` is what `fetch` rejects with when the network fails.
  const failure = new Promise<never>((_, reject) => {
    fail = () => reject(new TypeError('Failed to fetch'));
  });
  // Each request gets the same promise, so if the form sends several, they all hang and then fail
  // together.
  const send = vi.fn(() => failure);
  vi.stubGlobal('fetch', send);
  await click(form.button);
  // The request must be under way before the form is removed. Otherwise this would test closing a
  // form that had not sent anything.
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  unmount();
  // Go to Home, because the toast must appear even if the form's server is no longer open.
  useServers.setState({ currentId: null });
  fail();
  // The toast store is checked and not the screen, because nothing is rendered any more.
  await vi.waitFor(() => expect(useToastMessage.getState().message).not.toBeNull(), 5_000);
});

test('a late response does not clear an email address typed after reopening the form', async () => {
  // Requests to this path are held back until `release` is called, and `sent` records them.
  const { sent, release } = delayRequests('/api/me');
  const View = await emailForm();
  render(View);
  // Changing only the capitals of an address needs no verification code.
  await fill('Email', 'Maya@example.org');
  await click('Update email');
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  // Opens the form again while the first save is still waiting for its response.
  render(View);
  await fill('Email', 'maya@garden.example');
  release();
  // The value is the promise of the first held request, so this waits for its response. The 50 ms
  // after it give the code that handles the response time to run. Without both waits, the check
  // below could pass before anything had a chance to clear the field.
  await sent.mock.results[0]?.value;
  await wait(50);
  expect((await findField('Email')).value).toBe('maya@garden.example');
});

test("does not report a failure if a friend request was sent but the list of requests can't be loaded", async () => {
  const { useToastMessage } = await import('#core/notifications/toastMessage.ts');
  const { FriendButton } = await import('#parts/profile/card/FriendButton.tsx');
  // The button needs a whole user object, which opening a direct conversation with theo returns.
  const theo = await addOtherPerson(server(), 'theo');
  const { api } = await import('#core/requests/api.ts');
  const { user: person } = await api.openDm(theo.id);
  // Only the list of requests is intercepted, so the friend request itself reaches the server. The
  // button is removed as soon as the list is asked for, and the list fails 50 ms later, when
  // nothing on the screen could show the error.
  const list = intercept('/api/friends/pending', async () => {
    unmount();
    await wait(50);
    return new Response(null, { status: 503 });
  });
  render(() => <FriendButton person={person} />);
  await click('Add Friend');
  await vi.waitFor(() => expect(list).toHaveBeenCalled());
  // 300 ms is well beyond the 50 ms delay of the failed response, so a wrong toast would have
  // appeared by now.
  await wait(300);
  expect(useToastMessage.getState().message).toBeNull();
});
