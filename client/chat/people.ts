import type { PublicUser, User } from '#contract/people/session.ts';
import type { Message } from '#core/messages/conversation.ts';
import type { Person } from '#core/people/person.ts';
import { formatCount, formatList, joinNames } from '#core/text/format.ts';
import { foldText } from '#rules/text/foldText.ts';

/** Formats the names of people who reacted, such as `You, Ann, Bob and 1 other`. */
export function formatReactionNames(
  userIds: readonly string[],
  myId: string,
  people: ReadonlyMap<string, Pick<PublicUser, 'displayName'>>,
): string {
  const names = userIds.map(id => (id === myId ? 'You' : (people.get(id)?.displayName ?? 'Unknown')));
  const rest = names.length - 3;
  if (rest > 0) return `${joinNames(names.slice(0, 3))} and ${formatCount(rest, 'other')}`;
  return formatList(names);
}

/** People in a conversation, by user id. */
export type People = ReadonlyMap<string, Person>;

/** Returns the current name of a message's author. If they have left, returns the name in the message. */
export const getAuthorName = (
  { authorId, authorDisplayName }: Pick<Message, 'authorId' | 'authorDisplayName'>,
  people: People,
): string => people.get(authorId)?.displayName ?? authorDisplayName ?? 'Unknown';

/** Returns the author of a message. If they have left, only the details in the message are known. */
export function getAuthor(message: Message, people: People): Person {
  const { authorId: id, authorName, authorAccentColor } = message;
  return (
    people.get(id) ?? {
      id,
      userName: authorName ?? '',
      displayName: getAuthorName(message, people),
      accentColor: authorAccentColor ?? '',
      avatarUrl: null,
      bannerUrl: null,
      nameplateUrl: null,
      bannerColor: null,
      customStatus: null,
      badgeText: null,
      badgeIcon: null,
      badgeColor: null,
      isBot: false,
    }
  );
}

/** The user who reads the messages. */
export type Reader = Pick<User, 'id' | 'userName' | 'displayName'>;

const named = new WeakMap<People, ReadonlyMap<string, PublicUser>>();

/** Maps user names, folded by `foldText`, to people. Computed once for all messages. */
export function indexByUserName(people: People): ReadonlyMap<string, PublicUser> {
  let sorted = named.get(people);
  if (!sorted) {
    sorted = new Map([...people.values()].map(person => [foldText(person.userName), person]));
    named.set(people, sorted);
  }
  return sorted;
}
