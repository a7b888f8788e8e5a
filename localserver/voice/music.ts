/*
 * Runs a music queue for each voice channel, played by a bot that joins the channel through a hub
 * connection of its own. The state is an entry in `database.music` under the channel's id, created
 * by the first song and deleted when the bot leaves. Typed commands and hub methods both end in
 * `play` or `control`, which change the entry and then send the whole state to everyone who may
 * see it. `advanceMusic` moves the queue on as time passes. The audio side isn't told about
 * changes: it keeps asking `playingNow` for the title and position.
 */
import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { MusicAction, MusicHubMethods, MusicTrack } from '#contract/voice/music.ts';
import { oneOf, text } from '#rules/checks.ts';
import { getEntry } from '#rules/keys.ts';
import type { Database } from '../database.ts';
import { checkDenAccess, getDenPeople, isAllowedInDen } from '../dens/entry.ts';
import { type Connection, createConnection } from '../hub/connections.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import type { Account } from '../people/accounts.ts';
import { findChannel, getChannelFor, getViewers, getVisibleChannelIds } from '../places/membership.ts';
import type { StoredServer } from '../places/stored.ts';
import { musicLinks } from './musicLinks.ts';
import { getPeers, joinPeers, leavePeers, signalPeer } from './peers.ts';
import type { StoredMusic } from './stored.ts';
import { sendPresence } from './voice.ts';

/**
 * Tells the bot apart from people among a channel's peers. Commands are answered only in servers
 * that have this id as a member.
 */
export const MUSIC_BOT_ID = '5f0d9a1c-7c3e-4b1b-9d5a-1f2f6d6a7b10';

/** Songs aren't looked up, so they all have the same length. */
const SONG_SECONDS = 210;

type Song = Pick<MusicTrack, 'title' | 'webpageUrl'>;

/** An event for the bot's connection. `event` determines the type of `args`. */
type BotEvent = {
  /**
   * Indexing the mapped type by its own keys gives a union with one member per event, so checking
   * `event` also narrows `args`.
   */
  [Event in keyof ChatHubEvents]: { readonly event: Event; readonly args: ChatHubEvents[Event] };
}[keyof ChatHubEvents];

/**
 * Lets `removeMusicBot` get from a connection to the links it must close. The weak keys don't keep
 * a removed connection in memory.
 */
const bots = new WeakMap<Connection, ReturnType<typeof musicLinks>>();

const HELP = [
  '**/play** with a song or a link adds it to the queue',
  '**/skip**, **/pause**, **/resume**, **/stop**',
  "**/queue** and **/nowplaying** show what's playing",
  '**/leave** sends the bot away',
].join('\n');

/** Returns the people who are allowed to see what is playing: those who can see the channel, or are allowed in the den. */
function getListeners(database: Database, channelId: string): Iterable<string> {
  // A channel that belongs to no server is taken to be a den.
  const server = findChannel(database, channelId)?.server;
  return server ? getViewers(server) : getDenPeople(database, channelId);
}

/**
 * Sends the complete state, not a change. Without an entry the defaults apply, so `active: false`
 * with an empty queue is how clients learn that the bot has gone.
 */
function sendMusic(database: Database, channelId: string, to?: readonly string[]) {
  const music = database.music.get(channelId);
  database.hub.sendToPeople(to ?? getListeners(database, channelId), 'MusicStateChanged', {
    channelId,
    active: music !== undefined,
    current: music?.current ?? null,
    queue: music?.queue ?? [],
    paused: music?.paused ?? false,
    botUserId: MUSIC_BOT_ID,
  });
}

/** Rejects people who aren't allowed to see what is playing. The id of a den's channel is its owner's id. */
export function checkListener(database: Database, user: Account, channelId: string) {
  // Neither result is used. The calls are made for the error that stops the caller.
  if (!database.accounts.has(channelId)) getChannelFor(database, user, channelId);
  else checkDenAccess(database, channelId, user);
}

/** Sends a user the current music in all channels they can see. */
export function sendMusicTo(database: Database, userId: string) {
  for (const server of database.servers.values()) {
    for (const channelId of getVisibleChannelIds(server, userId)) {
      if (database.music.has(channelId)) sendMusic(database, channelId, [userId]);
    }
  }
  // Dens belong to no server, so the loop above misses them. Their channels are the ones whose id
  // is also an account id.
  for (const channelId of database.music.keys()) {
    if (database.accounts.has(channelId) && isAllowedInDen(database, channelId, userId))
      sendMusic(database, channelId, [userId]);
  }
}

/**
 * Moves the first queued track to `current` and gives it a full 210,000 ms from now, also ending a
 * pause. With an empty queue, `current` becomes null but the entry stays, and so does the bot.
 * Callers must send the new state themselves.
 */
function playNext(music: StoredMusic) {
  const [next = null, ...queue] = music.queue;
  Object.assign(music, {
    current: next,
    queue,
    paused: false,
    leftMs: SONG_SECONDS * 1000,
    countedAt: Date.now(),
  });
}

/**
 * Starts the next track when one has ended, and removes the bot if it is alone in the channel. Called once a second and not
 * whenever someone leaves, because changing devices leaves a channel empty for a moment.
 */
export function advanceMusic(database: Database, now: number) {
  for (const [channelId, music] of database.music) {
    // `every` is true for an empty list, so a channel without any peers counts as alone too.
    const isAlone = getPeers(database, 'voiceChannelId', channelId).every(
      ({ userId }) => userId === MUSIC_BOT_ID,
    );
    if (isAlone) {
      // This deletes the entry being visited, which a Map allows during iteration.
      dismissMusicBot(database, channelId);
    } else if (music.current && !music.paused && music.countedAt + music.leftMs <= now) {
      // A track counted from 1,000,000 with 210,000 ms left ends at 1,210,000. Paused tracks are
      // excluded above because their `countedAt` is out of date.
      playNext(music);
      sendMusic(database, channelId);
    }
  }
}

/**
 * Returns null when there is no entry, no track or a pause, and the bot then sends no audio.
 */
function playingNow(music: StoredMusic | undefined) {
  if (!music?.current || music.paused) return null;
  // Time played before the last count plus time since then. With 150,000 ms left and a resume 5
  // seconds ago, this is 210,000 - 150,000 + 5,000 = 65,000.
  const ms = SONG_SECONDS * 1000 - music.leftMs + Date.now() - music.countedAt;
  return { title: music.current.title, ms };
}

/** Adds the bot to the channel like any other member. Clients recognize it by its connection id. */
function addMusicBot(database: Database, channelId: string) {
  const links = musicLinks({
    connectionId: `bot:music:${channelId}`,
    // `bot` is declared further down. That works because this function first runs after the
    // connection exists; calling it earlier would throw.
    send: (connectionId, payload) =>
      signalPeer({ database, connection: bot }, 'voiceChannelId', connectionId, payload),
    // Looks the entry up on each call, since `play` stores it only after the bot has been added.
    playing: () => playingNow(database.music.get(channelId)),
  });
  // This callback stands where a client would be: events for the bot go straight to its links. It
  // offers a link to those already present, while later arrivals get one by sending their own
  // offer as a signal.
  const bot = createConnection(`bot:music:${channelId}`, MUSIC_BOT_ID, (event, ...args) => {
    // TypeScript doesn't connect the two separate parameters, so the cast pairs them up again.
    const received = { event, args } as BotEvent;
    if (received.event === 'VoiceParticipants')
      links.connectTo(received.args[0].participants.map(({ connectionId }) => connectionId));
    if (received.event === 'VoiceSignal')
      links.handleSignal(received.args[0].fromConnectionId, received.args[0].payload);
    if (received.event === 'VoicePeerLeft') links.disconnect(received.args[0].connectionId);
  });
  // The bot joins after its links and hub entry are in place. `removeMusicBot` starts with the
  // leave and then takes these down.
  bots.set(bot, links);
  database.hub.connections.add(bot);
  joinPeers(database, 'voiceChannelId', bot, channelId);
  sendPresence(database, channelId);
}

function removeMusicBot(database: Database, channelId: string) {
  const bot = getPeers(database, 'voiceChannelId', channelId).find(({ userId }) => userId === MUSIC_BOT_ID);
  if (!bot) return;
  leavePeers(database, 'voiceChannelId', bot);
  database.hub.connections.delete(bot);
  // Stops the 20 ms timer and closes the peer connections. Without this, the timer would go on
  // after the bot has left.
  bots.get(bot)?.close();
  sendPresence(database, channelId);
}

/**
 * Applies an action and sends the result. Does nothing if the channel has no music.
 */
function control(database: Database, channelId: string, action: MusicAction) {
  const music = database.music.get(channelId);
  if (!music) return;
  // The entry is deleted first, so the `sendMusic` at the end finds none and reports the music as
  // inactive.
  if (action === 'leave') {
    database.music.delete(channelId);
    removeMusicBot(database, channelId);
  }
  if (action === 'skip') playNext(music);
  // Keeps the entry, so the bot stays in the channel and the next song starts at once.
  if (action === 'stop') Object.assign(music, { current: null, queue: [] });
  // `countedAt` doesn't move on a pause, so a second one would subtract the same time again.
  // Pausing after 60 seconds leaves 150,000 ms; repeating it 10 seconds later would wrongly leave
  // 80,000.
  if (action === 'pause' && !music.paused) {
    Object.assign(music, { paused: true, leftMs: music.leftMs - (Date.now() - music.countedAt) });
  }
  // Counts the remaining time from now, so the pause itself isn't counted as played. Doing this to
  // a running track would forget what it has already played.
  if (action === 'resume' && music.paused) Object.assign(music, { paused: false, countedAt: Date.now() });
  sendMusic(database, channelId);
}

export const dismissMusicBot = (database: Database, channelId: string) =>
  control(database, channelId, 'leave');

/**
 * Keeps the text as the title, even if it is a link. Anything else gets a search address, with
 * `Slow Tide` encoded as `Slow%20Tide`.
 */
export const toSong = (song: string): Song => ({
  title: song,
  webpageUrl: /^https?:\/\//.test(song)
    ? song
    : `https://www.youtube.com/results?search_query=${encodeURIComponent(song)}`,
});

/** Queues a song. Adds the bot to the channel if it isn't there yet. */
export function play(database: Database, channelId: string, { id, profile }: Account, song: Song) {
  const music = database.music.get(channelId) ?? {
    current: null,
    queue: [],
    leftMs: 0,
    countedAt: 0,
    paused: false,
  };
  // Must come before the entry is stored, because the missing entry is the sign that the bot isn't
  // there.
  if (!database.music.has(channelId)) addMusicBot(database, channelId);
  database.music.set(channelId, music);
  const track: MusicTrack = {
    ...song,
    requestedBy: id,
    requestedByName: profile.displayName,
    durationSeconds: SONG_SECONDS,
  };
  music.queue = [...music.queue, track];
  // Also sets the time fields, so the zeros in a new entry are never counted from. If a track is
  // current, even a paused one, the new song just waits.
  if (!music.current) playNext(music);
  sendMusic(database, channelId);
}

const CONTROLS: Readonly<Record<string, MusicAction>> = {
  skip: 'skip',
  s: 'skip',
  next: 'skip',
  pause: 'pause',
  resume: 'resume',
  unpause: 'resume',
  stop: 'stop',
  clear: 'stop',
  leave: 'leave',
  dc: 'leave',
  disconnect: 'leave',
};

/** Runs a command such as `/play Slow Tide`, and returns the bot's reply if it has one. */
export function runMusicCommand(
  database: Database,
  server: StoredServer,
  account: Account,
  content: string,
): string | undefined {
  // `/play Slow Tide` gives `play` and `Slow Tide`. The `s` flag lets the song text contain line
  // breaks. Text that isn't a command leaves `command` empty.
  const [, command = '', song = ''] = /^\/(\w+)\s*(.*)$/s.exec(content) ?? [];
  if (!command || !server.members.has(MUSIC_BOT_ID)) return undefined;
  // Someone can have several connections, so this takes the first voice channel that belongs to
  // this server. Being in voice in another server doesn't count.
  const channelId = [...database.hub.connections]
    .filter(({ userId }) => userId === account.id)
    .map(({ voiceChannelId }) => voiceChannelId ?? '')
    .find(id => server.channels.has(id));
  const music = database.music.get(channelId ?? '');

  if (command === 'music' || command === 'help') return HELP;
  if (command === 'play' || command === 'p') {
    if (!channelId) return "Join a voice channel first and I'll follow you.";
    if (!song.trim()) return 'Which song? Type **/play** and its name.';
    play(database, channelId, account, toSong(song.trim()));
    return `Queued **${song.trim()}**.`;
  }
  if (command === 'queue' || command === 'q') {
    // The current track comes first, so it is number 1 and the queue starts at 2. `flatMap` drops
    // it if there is none.
    const titles = [music?.current, ...(music?.queue ?? [])].flatMap(track => (track ? [track.title] : []));
    return titles.length
      ? titles.map((title, index) => `${index + 1}. ${title}`).join('\n')
      : 'Nothing is queued.';
  }
  if (command === 'nowplaying' || command === 'np') {
    return music?.current ? `Now playing **${music.current.title}**.` : 'Nothing is playing.';
  }
  const action = getEntry(CONTROLS, command);
  if (!action) return undefined;
  if (!channelId || !music) {
    // Tells someone outside the bot's channel that it is playing elsewhere, but only if they can
    // see that channel.
    const isElsewhere = getVisibleChannelIds(server, account.id).some(id => database.music.has(id));
    return isElsewhere ? "Join the voice channel I'm playing in first." : 'Nothing is playing.';
  }
  // There is no text reply, because the state that `control` sends already shows the change.
  control(database, channelId, action);
  return undefined;
}

export const musicMethods = {
  MusicControl: hubMethod(
    [text(), oneOf('pause', 'resume', 'skip', 'stop', 'leave')],
    ({ database, user }, channelId, action) => {
      // Throws before anything changes if the user may not see the channel.
      checkListener(database, user, channelId);
      control(database, channelId, action);
    },
  ),

  RequestMusicState: hubMethod([text()], ({ database, user }, channelId) => {
    // The answer arrives as a `MusicStateChanged` event for this user, not as a return value.
    checkListener(database, user, channelId);
    sendMusic(database, channelId, [user.id]);
  }),
} satisfies HubMethods<MusicHubMethods>;
