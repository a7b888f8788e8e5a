/*
 * Checks how destinations are collected and searched, and which single line describes a message in
 * the dialog or in a reply. The first test works on one list that is built when the module loads,
 * while the others go through tables of inputs and expected texts.
 */
import { expect, test } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { Channel } from '#contract/places/servers.ts';
import type { Message } from '#core/messages/conversation.ts';
import { filterDestinations, getForwardDestinations } from './destinations.ts';
import { getPreviewText, getQuote } from './forwardSource.ts';

const person = (userName: string) =>
  ({ id: userName, userName, displayName: `The ${userName}` }) as PublicUser;
/**
 * The name doubles as the id, so the channel `sofa` gets the key `ch:sofa`.
 */
const channel = (name: string, type: Channel['type']) => ({ id: name, name, type }) as Channel;

/**
 * Maya is both a conversation and a friend, so she must appear only once. The voice channel must
 * be left out, and the server `gone`, whose channels are not loaded, must add nothing.
 */
const all = getForwardDestinations({
  conversations: [{ id: '1', user: person('maya') } as DirectConversation],
  friends: [person('maya'), person('kofi')],
  servers: [
    { id: 'porch', name: 'The Back Porch' },
    { id: 'gone', name: 'Gone' },
  ],
  getChannels: id => (id === 'porch' ? [channel('sofa', 'Text'), channel('Fireplace', 'Voice')] : undefined),
});

test('offers conversations, friends without a conversation and text channels, and finds them by name or server', () => {
  expect(all.map(({ key, id }) => [key, id])).toEqual([
    ['dm:maya', '1'],
    ['dm:kofi', null],
    ['ch:sofa', 'sofa'],
  ]);
  expect(filterDestinations(all, ' @KO').map(({ name }) => name)).toEqual(['The kofi']);
  expect(filterDestinations(all, 'porch').map(({ name }) => name)).toEqual(['sofa']);
});

const file = { url: '/a', name: 'a.txt', type: 'text/plain', size: 1 };
// An attachment takes precedence over the text "Look". The cover of the spoiler has five blocks,
// although the hidden text has ten characters.
test.each([
  ['a picture', { content: 'Look', attachment: file, isImage: true }, '1 image'],
  ['a file', { content: 'Look', attachment: file }, 'a.txt'],
  ['a long text', { content: 'x'.repeat(100), attachment: null }, `${'x'.repeat(80)}…`],
  ['a spoiler', { content: '||The butler|| did it', attachment: null }, '▒▒▒▒▒ did it'],
  ['an empty message', { content: '', attachment: null }, 'Message'],
])('describes %s in one line', (_, source, text) => {
  expect(getPreviewText({ ...source, authorName: 'Maya' })).toBe(text);
});

test.each([
  ['a poll', { poll: { question: 'Soup?' } }, 'Soup?'],
  ['a picture', { attachmentUrl: '/a', attachmentType: 'image/png' }, '1 image'],
  ['a message that is not loaded', undefined, 'Message'],
])('shows a quote in a reply to %s', (_, message, text) => {
  // The empty `content` stands for a message without text. An undefined message is passed on as it
  // is.
  expect(getQuote(message && ({ content: '', ...message } as Message))).toBe(text);
});
