// @vitest-environment happy-dom
import type { ComponentType } from 'react';
import { expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { addOtherPerson, delayRequests, intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

/**
 * A function rather than a value, so the openers below read the server while their test runs, not
 * when this module loads.
 */
const server = openPageForEach('maya');

/**
 * What a test needs to know about one field. `button` is set if the field only appears after a
 * click on the button with that name.
 */
type Opened = {
  readonly view: ComponentType;
  readonly button?: string;
  /** The API path to which the field's text is sent. */
  readonly path: string;
  /** Returns the texts that are stored on the server. */
  made(): Promise<readonly string[]>;
};

const nothing = () => undefined;

/**
 * Application modules are imported inside functions here and below, so they load when a test runs,
 * not together with this file.
 */
async function ownId(): Promise<string> {
  const { useAuth } = await import('#core/session/auth.ts');
  return useAuth.getState().user?.id ?? '';
}

/**
 * Creates a server for each call. The id is returned beside the view because the callers also
 * build their API path from it.
 */
async function organizer() {
  const { useServers } = await import('#core/servers/servers.ts');
  const { ChannelOrganizer } = await import('#settings/server/channels/ChannelOrganizer.tsx');
  const { id } = await useServers.getState().create('Porch', '#3f8f6a');
  return { id, view: () => <ChannelOrganizer serverId={id} /> };
}

/**
 * Each key is both the test's title and the accessible name by which `openField` and the test look
 * up the field, so it must match the label on screen exactly.
 */
const FIELDS: Readonly<Record<string, () => Promise<Opened>>> = {
  async 'New category name'() {
    const { api } = await import('#core/requests/api.ts');
    const { id, view } = await organizer();
    const made = async () => (await api.serverCategories(id)).map(({ name }) => name);
    return { view, path: `/api/servers/${id}/categories`, made };
  },
  async 'Channel name'() {
    const { api } = await import('#core/requests/api.ts');
    const { id, view } = await organizer();
    const made = async () => (await api.serverChannels(id)).map(({ name }) => name);
    return { view, button: 'Add channel', path: `/api/servers/${id}/channels`, made };
  },
  async "Friend's username"() {
    // The shared test sends the text `first`, which is a user name here, so a person with that
    // name is added beforehand.
    for (const name of ['first', 'second']) await addOtherPerson(server(), name);
    const { api } = await import('#core/requests/api.ts');
    const { AddFriend } = await import('#home/friends/AddFriend.tsx');
    const made = async () => (await api.pendingFriends()).map(({ user }) => user.userName);
    return { view: AddFriend, path: '/api/friends/request', made };
  },
  async 'Sticky note text'() {
    const theo = await addOtherPerson(server(), 'theo');
    const { api } = await import('#core/requests/api.ts');
    await api.sendFriendRequest('theo');
    await theo.request('POST', '/api/friends/request', { userName: 'maya' });
    const { ProfileExtrasSection } = await import('#parts/profile/card/ProfileExtrasSection.tsx');
    const extras = await api.profileExtras(theo.id);
    // `extras` is loaded once and `reload` returns the same object, so these props never contain
    // the new note. `made` asks the API again instead.
    const view = () => <ProfileExtrasSection userId={theo.id} extras={extras} reload={async () => extras} />;
    const made = async () => (await api.profileExtras(theo.id)).notes.map(({ text }) => text);
    return { view, path: `/api/profiles/${theo.id}/notes`, made };
  },
  async Note() {
    const { denApi } = await import('#den/denApi.ts');
    const { default: GuestbookDialog } = await import('#den/panels/guestbook/GuestbookDialog.tsx');
    const id = await ownId();
    const view = () => <GuestbookDialog ownerId={id} version={0} onClose={nothing} />;
    const made = async () => (await denApi.denNotes(id)).notes.map(({ text }) => text);
    return { view, path: `/api/dens/${id}/notes`, made };
  },
  async 'Guestbook note'() {
    const { MemoriesPanel } = await import('#rooms/memories/MemoriesPanel.tsx');
    const { memoriesApi } = await import('#rooms/memories/memoriesApi.ts');
    // The signed-in user's id serves as room id, as user id and in the path, so the three have to
    // stay the same.
    const id = await ownId();
    const view = () => (
      <MemoriesPanel
        {...{ roomId: id, userId: id, reloadKey: 0, photosDue: 0 }}
        takePhoto={async () => null}
        onClose={nothing}
      />
    );
    const made = async () => (await memoriesApi.memories(id)).notes.map(({ text }) => text);
    return { view, path: `/api/rooms/${id}/memories`, made };
  },
};

/** Types after the text that is already in the field, and presses Enter. */
async function typeAndSend(label: string, text: string): Promise<void> {
  const field = await findField(label);
  // The whole text is passed, old and new. After a failed attempt, an empty `text` therefore sends
  // the kept text again: `first` plus nothing is still `first`.
  await fill(label, field.value + text);
  // `dispatchEvent` returns false if a listener called `preventDefault`, which means that the
  // component handled Enter itself. Without `cancelable`, it would always return true, and such a
  // field would be submitted as well.
  const isHandled = !field.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }),
  );
  // As in a browser, Enter submits the form unless its button is disabled.
  if (!isHandled) field.form?.querySelector<HTMLElement>('[type="submit"]')?.click();
}

async function openField(label: string) {
  // The labels come from `Object.keys(FIELDS)`, so the lookup finds an opener, and the cast tells
  // the compiler so. What remains in `field` is `path` and `made`.
  const { view, button, ...field } = await (FIELDS[label] as () => Promise<Opened>)();
  render(view);
  if (button) await click(button);
  await findField(label);
  // Taken before anything is sent, so entries that exist from the start don't disturb the
  // comparison.
  const before = await field.made();
  // Polls for up to five seconds. Both lists are sorted, so order doesn't matter, but the number
  // of entries does: if `a` existed before, sending `first` must give exactly `a` and `first`, and
  // a second `first` would not match.
  const waitForMade = (...lines: readonly string[]) =>
    vi.waitFor(
      async () => expect((await field.made()).toSorted()).toEqual([...before, ...lines].toSorted()),
      5_000,
    );
  return { ...field, waitForMade };
}

test.each(Object.keys(FIELDS))('"%s" keeps its text until it has been sent', async label => {
  const { path, waitForMade } = await openField(label);
  // Passes requests on by default; the next line makes just the first one fail. It is set up after
  // `openField`, so the requests that were finished there can't use up that failure.
  const requests = intercept(path, send => send());
  // `fetch` rejects with a `TypeError` when the network fails, as opposed to an error status from
  // the server.
  requests.mockImplementationOnce(() => Promise.reject(new TypeError('Failed to fetch')));
  await typeAndSend(label, 'first');
  await waitForText('Cannot reach');
  expect((await findField(label)).value).toBe('first');
  // Adds nothing, so this only succeeds if the field itself still holds the text from the failed
  // attempt.
  await typeAndSend(label, '');
  await waitForMade('first');
  // Looks up the input again on every try, because it may be replaced or removed after sending. An
  // input that is gone counts as empty.
  const getValue = () => document.querySelector<HTMLInputElement>(`input[aria-label="${label}"]`)?.value;
  await vi.waitFor(() => expect(getValue() ?? '').toBe(''));
});

/**
 * Unlike in `FIELDS`, the keys of `ANSWERED` are descriptions for the test title, so the field's
 * name is in `label`. `answer` is text that appears once the response has been handled.
 */
type Answered = Pick<Opened, 'view' | 'button' | 'path'> & {
  readonly label: string;
  readonly answer: string;
};

const ANSWERED: Readonly<Record<string, () => Promise<Answered>>> = {
  'the code for a new e-mail address': async () => {
    const { EmailForm, useEmailForm } = await import('#settings/account/EmailForm.tsx');
    // `useEmailForm` is a hook, so it has to be called while the view renders, not in the
    // surrounding async function.
    const view = () => <EmailForm form={useEmailForm()} />;
    return { view, path: '/api/me/email-change', label: 'Email', answer: 'We sent a code' };
  },
  'a new channel': async () => {
    const { id, view } = await organizer();
    const path = `/api/servers/${id}/channels`;
    // The answer is the name of the new channel, so it must equal the text that the test types.
    return { view, button: 'Add channel', path, label: 'Channel name', answer: 'attic' };
  },
};

test.each(Object.keys(ANSWERED))('%s does not take the focus from another text field', async what => {
  // Renamed to `View` because JSX treats lower-case names as HTML elements.
  const { view: View, button, path, label, answer } = await (ANSWERED[what] as () => Promise<Answered>)();
  render(() => (
    <>
      <View />
      <input aria-label="Elsewhere" />
    </>
  ));
  if (button) await click(button);
  await findField(label);
  const { sent, release } = delayRequests(path);
  await typeAndSend(label, 'attic');
  // The focus must move between request and response, so the test waits until the request is on
  // its way and still held back.
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  const elsewhere = await findField('Elsewhere');
  elsewhere.focus();
  release();
  await waitForText(answer);
  // Leaves time for a focus change that comes slightly after the answer is shown. Without the
  // pause, the check could pass too early.
  await wait(100);
  expect(document.activeElement).toBe(elsewhere);
});
