import type { DirectConversation } from '#contract/chat/direct.ts';
import { oneAtATime } from '../async.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { createSharedList } from '../loading/sharedData.ts';
import { api } from '../requests/api.ts';

/** The user's direct conversations, in the server's order. */
export const conversations = createSharedList<DirectConversation>({
  load: () => api.conversations(),
  follow: () =>
    subscribeHubEvents({
      // Every message changes the order and the previews.
      DirectMessageReceived: reload,
      DirectMessageEdited: reload,
      DirectMessageDeleted: reload,
      // The list contains copies of people's names and pictures.
      FriendsChanged: reload,
      DirectoryChanged: reload,
      ConversationUpdated: ({ conversationId, backgroundUrl }) =>
        showBackground(conversationId, backgroundUrl),
    }),
});
const reloadOnce = oneAtATime(() => conversations.reload());
const reload = () => reloadOnce('');

export const {
  items: conversationsNow,
  useItems: useConversations,
  useItem: useConversation,
} = conversations;

const showBackground = (conversationId: string, backgroundUrl: string | null) =>
  conversations.change(all => all.map(one => (one.id === conversationId ? { ...one, backgroundUrl } : one)));

/** Pass null for no background. Rejects on failure. */
export async function setDmBackground(conversationId: string, url: string | null): Promise<void> {
  const { backgroundUrl } = await api.setDmBackground(conversationId, url);
  void showBackground(conversationId, backgroundUrl);
}

/** Finds or creates the direct conversation with a person, without opening it on screen. Rejects on failure. */
export async function openDm(userId: string): Promise<string> {
  const existing = conversationsNow().find(({ user }) => user.id === userId);
  if (existing) return existing.id;
  const opened = await api.openDm(userId);
  await conversations.change(others =>
    others.some(({ id }) => id === opened.id) ? others : [opened, ...others],
  );
  return opened.id;
}
