import type { DirectConversation } from '#contract/chat/direct.ts';
import { kept } from '../asking/kept.ts';
import { oneAtATime } from '../async.ts';
import { hearHub } from '../hub/hearHub.ts';
import { keepSame } from '../records/sameRecords.ts';
import { api } from '../requests/api.ts';
import { failureText } from '../requests/failure.ts';

/** The user's direct conversations, the newest first. */
export const conversations = kept<readonly DirectConversation[]>({
  load: () => api.conversations(),
  keep: keepSame,
  follow: () =>
    hearHub({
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

const NONE: readonly DirectConversation[] = [];
export const conversationsNow = () => conversations.now() ?? NONE;
export const useConversations = () => conversations.store(({ data = NONE }) => data);
export const useConversation = (conversationId: string | null) =>
  conversations.store(({ data }) => data?.find(({ id }) => id === conversationId));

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
    return failureText(error, 'Could not update the background.');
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
