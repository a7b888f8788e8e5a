// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { click, fill, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('a failed search keeps the earlier results below its error', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { MessageSearchTab } = await import('./MessageSearchTab.tsx');
  // The cast allows a message with just these fields. Anything else the tab reads from it is
  // undefined here.
  const soup = { id: 1, content: 'Soup is ready', createdAt: '2026-12-30T18:00:00Z' } as ChannelMessage;
  // The first search is answered with the message, and every later one fails.
  vi.spyOn(api, 'searchMessages').mockResolvedValueOnce([soup]).mockRejectedValue(new Error());
  const props = { serverId: 'porch', channelNames: new Map(), people: new Map(), onJump: () => undefined };
  render(() => <MessageSearchTab {...props} />);
  await fill('Search text', 'soup');
  await click('Search');
  await waitForText('1 result');
  // The same text is searched again, so the earlier result can only stay on the screen if the
  // failure does not clear it.
  await click('Search');
  await waitForText('Search failed. Please try again.');
  await waitForText('Soup is ready');
  // Only screen readers read this text.
  expect(getScreenText()).not.toContain('1 message found');
});

test('shows only the results of the newest search', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { MessageSearchTab } = await import('./MessageSearchTab.tsx');
  // Collects the function that answers each search, so that the test decides in which order the
  // answers arrive.
  const answers: ((messages: ChannelMessage[]) => void)[] = [];
  vi.spyOn(api, 'searchMessages').mockImplementation(() => new Promise(resolve => answers.push(resolve)));
  const props = { serverId: 'attic', channelNames: new Map(), people: new Map(), onJump: () => undefined };
  render(() => <MessageSearchTab {...props} />);
  await fill('Search text', 'soup');
  await click('Search');
  await fill('Search text', 'stew');
  // The button has this label while the first search is still unanswered. Pressing it must start a
  // second search.
  await click('Searching…');
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // The newer search, for stew, is answered first and finds nothing.
  answers[1]?.([]);
  await waitForText('No messages found.');
  // The older answer arrives last and does contain a message. A tab that showed whatever came in
  // last would now replace the empty result with it.
  answers[0]?.([{ id: 1, content: 'Soup', createdAt: '2026-12-30T18:00:00Z' } as ChannelMessage]);
  await waitForText('No messages found.');
  expect(getScreenText()).not.toContain('1 result');
});
