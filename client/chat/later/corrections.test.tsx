// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { delayRequests, intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

/** Starts correcting a scheduled message. When the correction ends, the composer takes the focus. */
async function correct() {
  // Imported when a test runs, not at the top, so nothing here loads these modules before the test
  // has begun.
  const { api } = await import('#core/requests/api.ts');
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  const { getChannelAppearance } = await import('../ChannelChat.tsx');
  const { ConversationContext } = await import('../conversationContext.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { ScheduledMessages } = await import('./ScheduledMessages.tsx');
  const { scheduleTimeLabel } = await import('./scheduleTimes.ts');
  const { id: serverId } = await api.createServer('Household', '#ff8552');
  // The default keeps `channelId` a string for the type checker when no text channel is found.
  const { id: channelId = '' } =
    (await api.serverChannels(serverId)).find(({ type }) => type === 'Text') ?? {};
  // An hour ahead, so the message isn't due while the test runs.
  const sendAt = new Date(Date.now() + 3_600_000).toISOString();
  await api.schedule({ channelId }, 'Soup', sendAt);
  const open = {
    conversation: getChannelConversation(channelId),
    appearance: getChannelAppearance({ name: 'sofa', backgroundUrl: null }),
  };
  render(() => (
    <ConversationContext value={open}>
      <textarea aria-label="Composer" />
      <ScheduledMessages onWrite={() => document.querySelector('textarea')?.focus()} />
    </ConversationContext>
  ));
  await click('Edit scheduled message: Soup');
  // Built with the same function as the row's own label, so it matches both before and after 11
  // PM, when an hour ahead falls on the next day and the label includes a date.
  const label = `Edit scheduled message for ${scheduleTimeLabel(sendAt)}`;
  // The id is needed for `path`, the request that the tests delay or let fail.
  const [planned] = await api.scheduled({ channelId });
  return {
    path: `/api/me/scheduled/${planned?.id}`,
    // Asks the server instead of reading the page, so it shows what was really stored.
    planned: async () => (await api.scheduled({ channelId })).map(({ content }) => content),
    draft: () => getDraft(channelId),
    field: () => findField(label),
    change: (text: string) => fill(label, text),
    // Returns once Enter is pressed, without waiting for the request, so a test can act while the
    // correction is under way. The event has to bubble, because React listens at the root of the
    // page.
    async save(text: string) {
      await fill(label, text);
      const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
      (await findField(label)).dispatchEvent(enter);
    },
  };
}

test('saves the last of several quick corrections', async () => {
  const { path, planned, save } = await correct();
  const { sent, release } = delayRequests(path);
  await save('Stew');
  // The first request must be on its way before the next corrections, so that they arrive while it
  // is held back.
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  await save('Bread');
  // The same text as the first correction, on purpose. If it were skipped as already sent, “Bread”
  // would be the last one stored.
  await save('Stew');
  release();
  await vi.waitFor(() => expect(sent).toHaveBeenCalledTimes(3));
  await vi.waitFor(async () => expect(await planned()).toEqual(['Stew']));
});

test('a correction keeps the line breaks of its message', async () => {
  const { planned, save } = await correct();
  await save('Stew\nand bread');
  await vi.waitFor(async () => expect(await planned()).toEqual(['Stew\nand bread']));
});

test('a correction whose response was lost is shown as saved', async () => {
  const { path, save } = await correct();
  // The request reaches the server and only its answer is lost: the text is changed there, while
  // the page sees a network error.
  intercept(path, async send => {
    await send();
    throw new TypeError('Failed to fetch');
  });
  await save('Stew');
  await waitForText('“Stew”');
});

test('a correction that cannot be saved while offline shows an error and stays', async () => {
  const { path, field, save } = await correct();
  const die = () => Promise.reject(new TypeError('Failed to fetch'));
  intercept(path, die);
  // The list fails as well, so the page can't find out from it whether the correction was stored.
  intercept('/api/me/scheduled', die);
  await save('Stew');
  await waitForText('Cannot reach the Quorvel server.');
  expect(await field()).toMatchObject({ value: 'Stew' });
});

test('someone who returns to a correction while it is being saved can continue it', async () => {
  const { path, draft, field, save } = await correct();
  const { release } = delayRequests(path);
  await save('Stew');
  // Goes back to the field while the response is still held back.
  (await field()).focus();
  release();
  // Waiting for this first makes the focus check below run after the response has been handled,
  // not before.
  await vi.waitFor(() => expect(draft().corrections).toEqual([expect.objectContaining({ content: 'Stew' })]));
  expect(document.activeElement).toBe(await field());
});

test.each([
  ['the corrected text', 'Stew', 'Stew'],
  ['the message itself if its field is empty', '', 'Soup'],
])('cancelling a message while correcting it returns %s to the composer', async (_what, changed, text) => {
  const { planned, draft, change } = await correct();
  await change(changed);
  // The label still says “Soup”, because the change in the field was never saved.
  await click('Cancel scheduled message: Soup');
  await vi.waitFor(() => expect(draft()).toMatchObject({ text, corrections: [] }));
  expect(await planned()).toEqual([]);
});
