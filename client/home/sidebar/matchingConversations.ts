import type { DirectConversation } from '#contract/talk/direct.ts';

/** Those with somebody whose name holds the text. */
export function matchingConversations(conversations: readonly DirectConversation[], search: string) {
  const wanted = search.trim().toLocaleLowerCase();
  return conversations.filter(({ user: { displayName, userName } }) =>
    [displayName, userName].some(name => name.toLocaleLowerCase().includes(wanted)),
  );
}
