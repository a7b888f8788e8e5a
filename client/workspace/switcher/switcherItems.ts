import type { DirectConversation } from '#contract/chat/direct.ts';
import type { NavTarget } from '#contract/navTarget.ts';
import type { Server } from '#contract/places/servers.ts';
import type { ServerLists } from '#core/servers/serverLists.ts';
import { foldSearch, foldWords } from '#rules/text/foldText.ts';

export type SwitcherItem = {
  readonly key: string;
  readonly kind: 'dm' | 'channel';
  readonly label: string;
  readonly detail: string;
  readonly unread: number;
  readonly target: NavTarget;
};

type SwitcherSources = {
  readonly conversations: readonly DirectConversation[];
  readonly servers: readonly Server[];
  readonly lists: Readonly<Record<string, Partial<ServerLists>>>;
  /** Number of unread messages, by conversation id or channel id. */
  readonly unread: Readonly<Record<string, number>>;
};

/** Returns every conversation, then every text channel of every server. */
export const getSwitcherItems = ({
  conversations,
  servers,
  lists,
  unread,
}: SwitcherSources): readonly SwitcherItem[] => [
  ...conversations.map(
    ({ id, user }): SwitcherItem => ({
      key: `dm:${id}`,
      kind: 'dm',
      label: user.displayName,
      detail: 'Direct message',
      unread: unread[id] ?? 0,
      target: { type: 'dm', conversationId: id },
    }),
  ),
  ...servers.flatMap(server =>
    (lists[server.id]?.channels ?? [])
      .filter(({ type }) => type === 'Text')
      .map(
        ({ id, name }): SwitcherItem => ({
          key: `ch:${id}`,
          kind: 'channel',
          label: name,
          detail: server.name,
          unread: unread[id] ?? 0,
          target: { type: 'channel', serverId: server.id, channelId: id },
        }),
      ),
  ),
];

const MAX_SHOWN = 50;
/** The score of a channel if only its server's name matches. Worse than any match of its own name. */
const BY_DETAIL = 4;

/**
 * Returns the items that match the query, best matches first. If two match equally well, the one with more
 * unread messages comes first.
 */
export function findItems(items: readonly SwitcherItem[], query: string): readonly SwitcherItem[] {
  const folded = foldSearch(query);
  return items
    .flatMap(item => {
      const score = getScore(item.label, folded);
      if (score !== undefined) return [{ item, score }];
      return getScore(item.detail, folded) === undefined ? [] : [{ item, score: BY_DETAIL }];
    })
    .sort((one, other) => one.score - other.score || other.item.unread - one.item.unread)
    .slice(0, MAX_SHOWN)
    .map(({ item }) => item);
}

/**
 * Returns how well a text matches: 0 at its start, 1 at the start of a word, 2 anywhere, 3 if it only contains
 * the letters in this order.
 */
function getScore(text: string, folded: string): number | undefined {
  const foldedText = foldWords(text);
  const at = foldedText.indexOf(folded);
  if (at === 0) return 0;
  if (at > 0) return /[\s#]/.test(foldedText.charAt(at - 1)) ? 1 : 2;
  let from = 0;
  // Finds `movienight` for "movie night".
  for (const letter of folded.replaceAll(' ', '')) {
    const found = foldedText.indexOf(letter, from);
    if (found < 0) return undefined;
    from = found + letter.length;
  }
  return 3;
}
