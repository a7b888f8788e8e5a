/*
 * Keeps a music queue for each voice channel and tells clients what is on; no sound is made here.
 * An entry in house.music stands for the bot's presence in that channel, and a missing entry means
 * that no music is active. Typed commands arrive through obeyMusicCommand and hub calls through
 * musicMethods; both change a running queue through control, while play is what creates an entry.
 * tellMusic reads the stored state afresh, so it has to run after the change. Tracks end only when
 * advanceMusic is called with the current time.
 */
import type { MusicAction, MusicHubMethods, MusicTrack } from '#contract/talk/music.ts';
import { oneOf, text } from '../checks.ts';
import type { Account, House, StoredMusic, StoredServer } from '../house.ts';
import { newConnection } from '../hub/connections.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import { MUSIC_BOT_ID } from '../places/bots.ts';
import { channelFor, channelIdsSeenBy, findChannel } from '../places/membership.ts';
import { joinPeers, leavePeers, peersIn } from './peers.ts';
import { tellPresence } from './voice.ts';

/** Nobody looks the songs up, so they are all as long as a song should be. */
const SONG_SECONDS = 210;

const HELP = [
  '**/play** a song or a link: queue it',
  '**/skip**, **/pause**, **/resume**, **/stop**',
  '**/queue** and **/nowplaying** tell what is on',
  '**/leave**: send the bot away',
].join('\n');

/**
 * Without `to`, all members of the server are told; a channel that is not found has none, so
 * nobody is. A missing entry goes out as inactive with an empty queue, which is how clients learn
 * that the bot has left.
 */
function tellMusic(house: House, channelId: string, to?: readonly string[]) {
  const music = house.music.get(channelId);
  house.hub.tellPeople(
    to ?? findChannel(house, channelId)?.server.members.keys() ?? [],
    'MusicStateChanged',
    {
      channelId,
      active: music !== undefined,
      current: music?.current ?? null,
      queue: music?.queue ?? [],
      paused: music?.paused ?? false,
      botUserId: MUSIC_BOT_ID,
    },
  );
}

/** Tells a new client where music plays. */
export function tellMusicTo(house: House, userId: string) {
  for (const server of house.servers.values()) {
    for (const channelId of channelIdsSeenBy(server, userId)) {
      if (house.music.has(channelId)) tellMusic(house, channelId, [userId]);
    }
  }
}

function playNext(music: StoredMusic) {
  // An empty queue gives null for `next`, so skipping the last track leaves the bot present with
  // nothing on. The clock starts anew, with 210 * 1000 = 210000 ms left from now.
  const [next = null, ...queue] = music.queue;
  Object.assign(music, {
    current: next,
    queue,
    paused: false,
    leftMs: SONG_SECONDS * 1000,
    countedAt: Date.now(),
  });
}

/** Goes on to the next track when one has ended. */
export function advanceMusic(house: House, now: number) {
  for (const [channelId, music] of house.music) {
    // A running track ends at countedAt + leftMs: with 1000000 and 210000 it is due once `now`
    // reaches 1210000. leftMs is not counted down in between.
    if (!music.current || music.paused || music.countedAt + music.leftMs > now) continue;
    playNext(music);
    tellMusic(house, channelId);
  }
}

/** The bot sits in the channel like everybody else. Clients know it by its connection's id. */
function comeAlong(house: House, channelId: string) {
  // The connection id differs by channel while the user id stays the same, so the bot can sit in
  // several channels at once. Its callback does nothing, as there is no client behind it.
  const bot = newConnection(`bot:music:${channelId}`, MUSIC_BOT_ID, () => undefined);
  house.hub.connections.add(bot);
  joinPeers(house, 'voiceChannelId', bot, channelId);
  tellPresence(house, channelId);
}

function goAway(house: House, channelId: string) {
  const bot = peersIn(house, 'voiceChannelId', channelId).find(({ userId }) => userId === MUSIC_BOT_ID);
  if (!bot) return;
  leavePeers(house, 'voiceChannelId', bot);
  house.hub.connections.delete(bot);
  tellPresence(house, channelId);
}

function control(house: House, channelId: string, action: MusicAction) {
  const music = house.music.get(channelId);
  if (!music) return;
  if (action === 'leave') {
    // The entry is removed first, so that the tellMusic at the end reports the channel as
    // inactive.
    house.music.delete(channelId);
    goAway(house, channelId);
  }
  if (action === 'skip') playNext(music);
  // The entry itself stays, so the bot keeps its seat and the next song needs no second comeAlong.
  if (action === 'stop') Object.assign(music, { current: null, queue: [] });
  if (action === 'pause' && !music.paused) {
    // Stores what is left of the track: 210000 ms left and 60000 ms since countedAt make 150000.
    // Resuming sets only countedAt, so the pause costs no playing time. Without the test for
    // `paused`, a second pause would subtract the same time again.
    Object.assign(music, { paused: true, leftMs: music.leftMs - (Date.now() - music.countedAt) });
  }
  if (action === 'resume' && music.paused) Object.assign(music, { paused: false, countedAt: Date.now() });
  tellMusic(house, channelId);
}

function play(house: House, channelId: string, { id, profile }: Account, song: string) {
  const music = house.music.get(channelId) ?? {
    current: null,
    queue: [],
    leftMs: 0,
    countedAt: 0,
    paused: false,
  };
  // Has to come before the `set` below, after which the channel would look as if the bot were
  // there already.
  if (!house.music.has(channelId)) comeAlong(house, channelId);
  house.music.set(channelId, music);
  const isLink = /^https?:\/\//.test(song);
  const track: MusicTrack = {
    title: song,
    webpageUrl: isLink ? song : `https://www.youtube.com/results?search_query=${encodeURIComponent(song)}`,
    requestedBy: id,
    requestedByName: profile.displayName,
    durationSeconds: SONG_SECONDS,
  };
  music.queue = [...music.queue, track];
  // With nothing on, the new track moves from the queue straight to `current`; otherwise it waits
  // its turn.
  if (!music.current) playNext(music);
  tellMusic(house, channelId);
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

/** Does what a message such as `/play Slow Tide` asks for, and gives the bot's answer if it has one. */
export function obeyMusicCommand(
  house: House,
  server: StoredServer,
  account: Account,
  content: string,
): string | undefined {
  // `/play Slow Tide` gives 'play' and 'Slow Tide'. The s flag lets the song run over line breaks,
  // and text that is no command leaves `command` empty.
  const [, command = '', song = ''] = /^\/(\w+)\s*(.*)$/s.exec(content) ?? [];
  if (!command || !server.members.has(MUSIC_BOT_ID)) return undefined;
  // Finds the voice channel of this server where one of the person's connections sits. It is
  // undefined when they are in none, or only in another server's.
  const channelId = [...house.hub.connections]
    .filter(({ userId }) => userId === account.id)
    .map(({ voiceChannelId }) => voiceChannelId ?? '')
    .find(id => server.channels.has(id));
  const music = house.music.get(channelId ?? '');

  if (command === 'music' || command === 'help') return HELP;
  if (command === 'play' || command === 'p') {
    if (!channelId) return 'Join a voice channel first, then I come along.';
    if (!song.trim()) return 'Which song? Write **/play** and its name.';
    play(house, channelId, account, song.trim());
    return `Queued **${song.trim()}**.`;
  }
  if (command === 'queue' || command === 'q') {
    const titles = [music?.current, ...(music?.queue ?? [])].flatMap(track => (track ? [track.title] : []));
    return titles.length
      ? titles.map((title, index) => `${index + 1}. ${title}`).join('\n')
      : 'Nothing is queued.';
  }
  if (command === 'nowplaying' || command === 'np') {
    return music?.current ? `Now playing **${music.current.title}**.` : 'Nothing is playing.';
  }
  const action = CONTROLS[command];
  // There is no answer in text here: clients see the effect through MusicStateChanged.
  if (action && channelId) control(house, channelId, action);
  return undefined;
}

export const musicMethods = {
  MusicControl: hubMethod(
    [text(), oneOf('pause', 'resume', 'skip', 'stop', 'leave')],
    ({ house, user }, channelId, action) => {
      // The result is dropped, so this is run for its check alone and must precede the action.
      channelFor(house, user, channelId);
      control(house, channelId, action);
    },
  ),

  RequestMusicState: hubMethod([text()], ({ house, user }, channelId) => {
    channelFor(house, user, channelId);
    tellMusic(house, channelId, [user.id]);
  }),
} satisfies HubMethods<MusicHubMethods>;
