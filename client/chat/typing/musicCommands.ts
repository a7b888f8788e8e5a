/**
 * Holds the fixed table of music commands and finds those that fit what has been typed so far.
 * Names and aliases are written without the slash, which only the usage text includes, so the
 * prefix must come without it too. Matches keep the order of the table, and a command appears once
 * even if several of its words fit.
 */
type MusicCommand = {
  readonly name: string;
  readonly usage: string;
  readonly description: string;
  readonly aliases: readonly string[];
};

/** What the music bot understands. A command is sent like any message. */
export const MUSIC_COMMANDS: readonly MusicCommand[] = [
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

/** The commands that have a name beginning like this. */
export function matchMusicCommands(prefix: string): readonly MusicCommand[] {
  // Only the typed text is lowered, so the words in the table have to be in lower case.
  const typed = prefix.toLowerCase();
  // Typing "s" finds skip and stop, and "c" finds stop through its alias clear. An empty prefix
  // fits every command.
  return MUSIC_COMMANDS.filter(({ name, aliases }) =>
    [name, ...aliases].some(word => word.startsWith(typed)),
  );
}
