import type { DirectConversation } from '#contract/chat/direct.ts';
import { createSharedList } from '../asking/sharedData.ts';
import { oneAtATime } from '../async.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';

/** The user's direct conversations, the newest first. */
export const conversations = createSharedList<DirectConversation>({
  load: () => api.conversations(),
  follow: () =>
    subscribeHubEvents({
      // Every message changes their order and previews.
      DirectMessageReceived: reread,
      DirectMessageEdited: reread,
      DirectMessageDeleted: reread,
      // The list holds old copies of people's names and pictures.
      FriendsChanged: reread,
      DirectoryChanged: reread,
      ConversationUpdated: ({ conversationId, backgroundUrl }) =>
        showBackground(conversationId, backgroundUrl),
    }),
});
const oneByOne = oneAtATime(() => conversations.reload());
const reread = () => oneByOne('');

export const {
  items: conversationsNow,
  useItems: useConversations,
  useItem: useConversation,
} = conversations;

const showBackground = (conversationId: string, backgroundUrl: string | null) =>
  conversations.change(known =>
    known.map(one => (one.id === conversationId ? { ...one, backgroundUrl } : one)),
  );

/** Null for no background. Gives null, or the text that says why not. */
export async function setDmBackground(conversationId: string, url: string | null): Promise<string | null> {
  try {
    const { backgroundUrl } = await api.setDmBackground(conversationId, url);
    void showBackground(conversationId, backgroundUrl);
    return null;
  } catch (error) {
    return getFailureText(error, 'Could not update the background.');
  }
}

/** Finds or begins the conversation with that person, and shows nothing of it. A failure reaches the caller. */
export async function openDm(userId: string): Promise<string> {
  const known = conversationsNow().find(({ user }) => user.id === userId);
  if (known) return known.id;
  const opened = await api.openDm(userId);
  await conversations.change(others =>
    others.some(({ id }) => id === opened.id) ? others : [opened, ...others],
  );
  return opened.id;
}
