/*
 * Works out what the text before the caret could be completed to, and the edit that a chosen
 * suggestion makes. A slash command is tried first, then a mention. The resulting range and
 * suggestion go to editFor, which turns them into a replacement with the caret behind it. Nothing
 * here touches the text field or keeps state.
 */
import type { PublicUser } from '#contract/people/session.ts';
import type { Edit } from './edits.ts';
import { matchMusicCommands } from './musicCommands.ts';

/**
 * Everyone counts towards this limit if it matches.
 */
const MOST_MEMBERS = 8;

type Person = Pick<PublicUser, 'id' | 'userName' | 'displayName'> &
  Partial<Pick<PublicUser, 'avatarUrl' | 'accentColor'>>;

/** Something that the text before the caret may be completed to. */
export type Suggestion =
  | { readonly kind: 'member'; readonly id: string; readonly insert: string; readonly person: Person }
  | {
      readonly kind: 'command';
      readonly id: string;
      readonly insert: string;
      readonly usage: string;
      readonly description: string;
    };

/** What is being completed: the text from `from` to `to`. */
export type Completion = {
  readonly from: number;
  readonly to: number;
  readonly choices: readonly Suggestion[];
};

const EVERYONE: Person = { id: 'everyone', userName: 'everyone', displayName: 'Everyone' };

function matchingMembers(typed: string, members: Iterable<PublicUser>): readonly Suggestion[] {
  const query = typed.toLowerCase();
  // Everyone comes first, so the limit cannot cut it off. Bots are not offered.
  const people: readonly Person[] = [EVERYONE, ...[...members].filter(({ isBot }) => !isBot)];
  return people
    .filter(({ userName, displayName }) =>
      [userName, displayName].some(name => name.toLowerCase().includes(query)),
    )
    .slice(0, MOST_MEMBERS)
    .map(person => ({ kind: 'member', id: person.id, insert: `@${person.userName} `, person }));
}

/** What to offer for a text: commands for a `/` at its very start, members for an `@` at the start of a word. */
export function completionAt(text: string, caret: number, members: Iterable<PublicUser>): Completion | null {
  const before = text.slice(0, caret);
  // Nothing but the name may stand between the slash and the caret, so a space after the command
  // ends the offer.
  const command = /^\/([\p{L}\p{N}_]*)$/u.exec(before);
  if (command) {
    const choices = matchMusicCommands(command[1] ?? '').map(({ name, usage, description }) => ({
      kind: 'command' as const,
      id: name,
      insert: `/${name} `,
      usage,
      description,
    }));
    // A completion always has at least one choice. Having none gives null, and the list relies on
    // that when it steps through the choices.
    return choices.length > 0 ? { from: 0, to: text.length, choices } : null;
  }
  // The sign must follow whitespace or begin the text, so an address like "sam@home" offers
  // nobody.
  const mention = /(?:^|\s)@([\p{L}\p{N}_]*)$/u.exec(before);
  if (!mention) return null;
  const query = mention[1] ?? '';
  const choices = matchingMembers(query, members);
  return choices.length > 0 ? { from: caret - query.length - 1, to: caret, choices } : null;
}

export function editFor({ from, to }: Completion, { insert }: Suggestion): Edit {
  const end = from + insert.length;
  return { from, to, insert, select: [end, end] };
}
