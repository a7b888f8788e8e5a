import { useEffect } from 'react';
import { create } from 'zustand';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { ignoreFailure, inTurn, oneAtATime } from '#core/async.ts';
import { subscribeHubReconnected, subscribeMissed } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { type Conversation, type Message, NO_MESSAGES } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { notify } from '#core/notices/notify.ts';
import { api } from '#core/requests/api.ts';
import { serverOfChannel } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { changeDraft, type ReturnedWords, returnWords, withoutWords } from '../drafts/drafts.ts';

type ChatRef = Pick<Conversation, 'kind' | 'id'>;

/** How the server names a conversation for messages that come later. */
export const targetOf = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

const chatOf = (target: ScheduledTarget): ChatRef =>
  'channelId' in target
    ? { kind: 'channel', id: target.channelId }
    : { kind: 'direct', id: target.conversationId };

const NOTHING: readonly ScheduledMessage[] = [];

/** What the user has written for later, by conversation. */
const useScheduled = create<Readonly<Record<string, readonly ScheduledMessage[]>>>()(() => ({}));

/** One read a conversation at a time, so that no late answer brings back what is gone. */
const readers: Record<Conversation['kind'], (id: string) => Promise<void>> = {
  channel: oneAtATime(id => read({ kind: 'channel', id })),
  direct: oneAtATime(id => read({ kind: 'direct', id })),
};

const read = (chat: ChatRef): Promise<void> =>
  ignoreFailure(
    api.scheduled(targetOf(chat)).then(items => useScheduled.setState({ [chat.id]: items })),
    'the list stays as it was',
  );

/** To be called after every change. */
export const refreshScheduled = ({ kind, id }: ChatRef): Promise<void> => readers[kind](id);

/** What waits to be sent in a conversation. */
export function useScheduledMessages({ kind, id }: ChatRef): readonly ScheduledMessage[] {
  useEffect(() => {
    const refresh = () => void refreshScheduled({ kind, id });
    refresh();
    // Another window may have planned something here. What is due is left to `takeBackUnsent`, who must still know of it.
    return subscribeMissed(() => allKnown().some(isDue) || refresh());
  }, [kind, id]);
  return useScheduled(lists => lists[id] ?? NOTHING);
}

const isDue = ({ sendAt }: ScheduledMessage) => Date.parse(sendAt) <= Date.now();

const allKnown = () => Object.values(useScheduled.getState()).flat();

/** Once for each conversation, however much waits there. */
const refreshAll = () =>
  Promise.all(
    Object.values(useScheduled.getState()).map(([first]) => first && refreshScheduled(chatOf(first))),
  );

/** Keeps up with what the server posts. Gives the function that ends it. */
export function startScheduled(): () => void {
  return together([
    hearHub({
      ScheduledSent: refreshAll,
      ScheduledFailed: takeBackUnsent,
      MessageReceived: message => forgetSaid(message.channelId, message),
      DirectMessageReceived: message => forgetSaid(message.conversationId, message),
    }),
    subscribeHubReconnected(takeBackUnsent),
    () => useScheduled.setState({}, true),
    () => returned.clear(),
  ]);
}

/** Two at once would both bring back the same words. */
const oneByOne = inTurn();

/** The server forgets what it could not post, and does not say what that was: it comes back to where it was written. */
const takeBackUnsent = () =>
  oneByOne(async () => {
    const before = allKnown();
    await refreshAll();
    const left = new Set(allKnown().map(({ id }) => id));
    for (const item of before) {
      if (!left.has(item.id) && isDue(item) && !(await isPosted(item))) returnToWriter(item);
    }
  });

/** The newest messages there, with those that came while the connection was away. */
async function saidLately({ kind, id }: ChatRef): Promise<readonly Message[]> {
  if (kind === 'channel') {
    await useChat.getState().loadHistory(id);
    await useChat.getState().catchUp(id);
    return useChat.getState().messages[id] ?? NO_MESSAGES;
  }
  await useSocial.getState().loadDmHistory(id);
  await useSocial.getState().catchUpDm(id);
  return useSocial.getState().dmMessages[id] ?? NO_MESSAGES;
}

async function isPosted(item: ScheduledMessage): Promise<boolean> {
  const said = await saidLately(chatOf(item));
  const userId = useAuth.getState().user?.id;
  return said.some(
    ({ authorId, content, createdAt }) =>
      authorId === userId && content === item.content && Date.parse(createdAt) >= Date.parse(item.sendAt),
  );
}

/** What has come back, and the conversation it was for. */
const returned = new Map<ReturnedWords, string>();

/** It came back to every open window of its writer: once one of them has sent it, the others let it go. */
function forgetSaid(id: string, { authorId, content }: Pick<Message, 'authorId' | 'content'>): void {
  if (authorId !== useAuth.getState().user?.id) return;
  for (const [words, writtenIn] of returned) {
    if (writtenIn !== id || words.text !== content) continue;
    returned.delete(words);
    changeDraft(id, draft => withoutWords(draft, words));
  }
}

function returnToWriter(item: ScheduledMessage): void {
  const { kind, id } = chatOf(item);
  const error = 'Your scheduled message could not be sent.';
  const words = { text: item.content, replyTo: null, error };
  returned.set(words, id);
  returnWords(id, words);
  const isOpen =
    id === (kind === 'channel' ? useChat.getState().activeChannelId : useSocial.getState().activeConvoId);
  if (isOpen) return;
  notify({
    title: error,
    body: item.content,
    kind: 'notify',
    target:
      kind === 'channel'
        ? { type: 'channel', channelId: id, serverId: serverOfChannel(id) }
        : { type: 'dm', conversationId: id },
  });
}
