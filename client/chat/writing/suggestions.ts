import type { PublicUser } from '#contract/people/session.ts';
import { foldText } from '#rules/text/foldText.ts';
import type { Edit } from './edits.ts';

type MusicCommand = {
  readonly name: string;
  readonly usage: string;
  readonly description: string;
  readonly aliases: readonly string[];
};

/** The music bot's commands. They are sent like any message. */
const MUSIC_COMMANDS: readonly MusicCommand[] = [
  {
    name: 'play',
    usage: '/play <song or link>',
    description: 'Queue a track and start playing (YouTube & more)',
    aliases: ['p'],
  },
  { name: 'skip', usage: '/skip', description: 'Skip the current track', aliases: ['s', 'next'] },
  { name: 'queue', usage: '/queue', description: "Show what's playing and what's next", aliases: ['q'] },
  { name: 'nowplaying', usage: '/nowplaying', description: 'Show the current track', aliases: ['np'] },
  { name: 'pause', usage: '/pause', description: 'Pause playback', aliases: [] },
  { name: 'resume', usage: '/resume', description: 'Resume playback', aliases: ['unpause'] },
  { name: 'stop', usage: '/stop', description: 'Stop and clear the queue', aliases: ['clear'] },
  {
    name: 'leave',
    usage: '/leave',
    description: 'Disconnect the bot from voice',
    aliases: ['dc', 'disconnect'],
  },
  { name: 'music', usage: '/music', description: 'Show the music bot help', aliases: ['help'] },
];

/** Returns the commands that start with this text, by name or alias. */
export function matchMusicCommands(prefix: string): readonly MusicCommand[] {
  const typed = prefix.toLowerCase();
  return MUSIC_COMMANDS.filter(({ name, aliases }) =>
    [name, ...aliases].some(word => word.startsWith(typed)),
  );
}

/** True if the typed text is a complete command. `/play` isn't, because it still needs a song. */
const isWhole = ({ name, usage, aliases }: MusicCommand, typed: string): boolean =>
  usage === `/${name}` && [name, ...aliases].includes(typed);

const MAX_MEMBERS = 8;

type Person = Pick<PublicUser, 'id' | 'userName' | 'displayName'> &
  Partial<Pick<PublicUser, 'avatarUrl' | 'accentColor'>>;

/** A member or command that the text before the caret can be completed to. */
export type Suggestion =
  | { readonly kind: 'member'; readonly id: string; readonly insert: string; readonly person: Person }
  | {
      readonly kind: 'command';
      readonly id: string;
      readonly insert: string;
      readonly usage: string;
      readonly description: string;
    };

/** The text between `from` and `to`, with its suggestions. */
export type Completion = {
  readonly from: number;
  readonly to: number;
  /** The letters after the caret. They may be the end of a name that is being corrected. */
  readonly rest: string;
  readonly choices: readonly Suggestion[];
  /** True if the text is already a complete command, which Enter sends. */
  readonly isWritten: boolean;
};

const EVERYONE: Person = { id: 'everyone', userName: 'everyone', displayName: 'Everyone' };

/** People with exactly the typed name come first: `@eve` is Eve, not everyone. */
function findMembers(typed: string, members: Iterable<PublicUser>): readonly Suggestion[] {
  const people: readonly Person[] = [EVERYONE, ...[...members].filter(({ isBot }) => !isBot)];
  const name = foldText(typed);
  // Compares letters exactly, unlike a search: `_thanks @maya_` ends with the `_` of emphasis, which is in no name.
  const found = people.filter(one =>
    [one.userName, one.displayName].some(text => foldText(text).includes(name)),
  );
  const namesakes = [
    ...found.filter(({ userName }) => foldText(userName) === name),
    ...found.filter(({ displayName }) => foldText(displayName) === name),
  ];
  return [...new Set([...namesakes, ...found])]
    .slice(0, MAX_MEMBERS)
    .map(person => ({ kind: 'member', id: person.id, insert: `@${person.userName} `, person }));
}

const NAME = String.raw`[\p{L}\p{M}\p{N}_\u200c\u200d]*`;
const MENTION_BEFORE = new RegExp(String.raw`(?:^|\s)@(${NAME})$`, 'u');
const LETTERS_BEHIND = new RegExp(`^${NAME}`, 'u');

/**
 * Returns suggestions for the text at the caret: commands after a `/` at its start, members after an
 * `@` at the start of a word.
 */
export function findCompletion(
  text: string,
  caret: number,
  members: Iterable<PublicUser>,
): Completion | null {
  const before = text.slice(0, caret);
  const command = /^\/([\p{L}\p{N}_]*)$/u.exec(before);
  if (command) {
    const typed = command[1] ?? '';
    const matches = matchMusicCommands(typed);
    const choices = matches.map(({ name, usage, description }) => ({
      kind: 'command' as const,
      id: name,
      insert: `/${name} `,
      usage,
      description,
    }));
    const isWritten = text === before && matches.length === 1 && matches.some(one => isWhole(one, typed));
    return choices.length > 0 ? { from: 0, to: text.length, rest: '', choices, isWritten } : null;
  }
  const [mention, query = ''] = MENTION_BEFORE.exec(before) ?? [];
  if (mention === undefined) return null;
  const choices = findMembers(query, members);
  const [rest = ''] = LETTERS_BEHIND.exec(text.slice(caret)) ?? [];
  return choices.length > 0
    ? { from: caret - query.length - 1, to: caret, rest, choices, isWritten: false }
    : null;
}

export function getEdit({ from, to, rest }: Completion, { insert }: Suggestion): Edit {
  const end = from + insert.length;
  const isNamesEnd = foldText(insert.trimEnd()).endsWith(foldText(rest));
  return { from, to: isNamesEnd ? to + rest.length : to, insert, select: [end, end] };
}
