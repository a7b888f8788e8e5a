// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

/** Opens a scheduled message for editing. */
async function edit() {
  // Loaded inside the helper, so that importing the test file alone doesn't start them.
  const { api } = await import('#core/requests/api.ts');
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  const { getChannelAppearance } = await import('../ChannelChat.tsx');
  const { ConversationContext } = await import('../conversationContext.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { useScheduledMessages } = await import('./scheduled.ts');
  const { default: ScheduledList } = await import('./ScheduledList.tsx');
  const { scheduleTimeLabel } = await import('./scheduleTimes.ts');
  const { id: serverId } = await api.createServer('Household', '#ff8552');
  const { id: channelId = '' } =
    (await api.serverChannels(serverId)).find(({ type }) => type === 'Text') ?? {};
  // Far enough ahead that the message is still scheduled when the test ends.
  const sendAt = new Date(Date.now() + 3_600_000).toISOString();
  await api.schedule({ channelId }, 'Soup', sendAt);
  const open = {
    conversation: getChannelConversation(channelId),
    appearance: getChannelAppearance({ name: 'sofa', backgroundUrl: null }),
  };
  // The hook runs inside the rendered component, so `refresh` reloads the very items that the list
  // shows. A saved change reaches the screen this way.
  render(() => {
    const { items, refresh } = useScheduledMessages(open.conversation);
    return (
      <ConversationContext value={open}>
        <textarea aria-label="Composer" />
        <ScheduledList
          items={items}
          onChanged={refresh}
          onWrite={() => document.querySelector('textarea')?.focus()}
        />
      </ConversationContext>
    );
  });
  await click('Edit scheduled message: Soup');
  const label = `Edit scheduled message for ${scheduleTimeLabel(sendAt)}`;
  // Read back from the server, because its id is part of the path that a test intercepts.
  const [scheduled] = await api.scheduled({ channelId });
  return {
    path: `/api/me/scheduled/${scheduled?.id}`,
    loadTexts: async () => (await api.scheduled({ channelId })).map(({ content }) => content),
    getDraftText: () => getDraft(channelId).text,
    field: () => findField(label),
    change: (text: string) => fill(label, text),
    // Fills the field and presses Enter as a user would, going through the row's key handler. It
    // doesn't wait for the response.
    async save(text: string) {
      await fill(label, text);
      const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
      (await findField(label)).dispatchEvent(enter);
    },
  };
}

test('saves a scheduled message with its line breaks, and moves the focus to the composer', async () => {
  const { loadTexts, save } = await edit();
  await save('Stew\nand bread');
  // Checked without waiting for the new text: the row moves the focus before it sends the request.
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Composer');
  // Only the reading view puts the text in curly quotes, so finding them means that the field has
  // closed and the list has loaded again.
  await waitForText('“Stew\nand bread”');
  expect(await loadTexts()).toEqual(['Stew\nand bread']);
});

test('a change that cannot be saved while offline stays in its field, with an error', async () => {
  const { path, field, save } = await edit();
  // Only the change itself fails. The row then never gets to `onChanged`, and the message on the
  // server stays “Soup”.
  intercept(path, () => Promise.reject(new TypeError('Failed to fetch')));
  await save('Stew');
  await waitForText('Cannot reach the Quorvel server.');
  // The field closes only after a successful save, so the typed text is still there to send again.
  expect(await field()).toMatchObject({ value: 'Stew' });
});

// The row returns its trimmed edit or, if that is empty, the original: “Stew” gives “Stew”, and an
// empty field gives “Soup”.
test.each([
  ['the changed text', 'Stew', 'Stew'],
  ['the message itself if its field is empty', '', 'Soup'],
])('cancelling a message while editing it returns %s to the composer', async (_what, changed, text) => {
  const { loadTexts, getDraftText, change } = await edit();
  await change(changed);
  await click('Cancel scheduled message: Soup');
  await vi.waitFor(() => expect(getDraftText()).toBe(text));
  // Needs no waiting, because the text returns to the draft only after the server has deleted the
  // message.
  expect(await loadTexts()).toEqual([]);
});
