/*
 * Describes the household's three servers and who sits in their voice channels, and finds a stored
 * server by its name. The descriptions are only data: people appear by `userName` and channels by
 * name, so both have to be turned into ids when the servers are built. Other demo steps use
 * `getServerByName` afterwards to add to a server that already exists.
 */
import type { Channel } from '#contract/places/servers.ts';
import type { Database } from '../database.ts';
import type { StoredServer } from '../places/stored.ts';

/**
 * In the blueprints, text rooms have a `topic` and voice rooms have a `roomTheme`; no room has
 * both.
 */
type Room = Pick<Channel, 'name'> & Partial<Pick<Channel, 'topic' | 'roomTheme'>>;

export type Blueprint = {
  /**
   * Other demo steps look up `The Back Porch` by this exact text, and they throw if it is renamed
   * here alone.
   */
  readonly name: string;
  readonly iconColor: string;
  readonly icon?: string;
  readonly banner?: string;
  /**
   * The `userName` of the owner, who is not repeated in `members`. Code that needs everybody on
   * the server has to combine the two.
   */
  readonly owner: string;
  /**
   * Also holds `free-games` and `dj-bot`, which are not in `demoPeople`, so their accounts have to
   * come from elsewhere.
   */
  readonly members: readonly string[];
  /** Highest first. */
  readonly roles: readonly {
    readonly name: string;
    readonly color: string;
    /**
     * Everyone named here is the owner or one of the `members` of the same server.
     */
    readonly people: readonly string[];
  }[];
  /** The messages of a channel are in `conversations/<name>.txt`. */
  readonly categories: readonly {
    readonly category: string;
    /**
     * Applies to all rooms of the category, so text and voice rooms cannot be mixed in one.
     */
    readonly type: Channel['type'];
    /**
     * `fillShelf` looks for the room `film-shelf` on The Back Porch and throws if it is gone.
     */
    readonly rooms: readonly Room[];
  }[];
};

export const blueprints: readonly Blueprint[] = [
  {
    name: 'The Back Porch',
    iconColor: '#d9704a',
    icon: 'porch-icon.webp',
    banner: 'porch-banner.webp',
    owner: 'maya',
    members: [
      'theo',
      'kofi',
      'noor',
      'ines',
      'jonas',
      'sam',
      'priya',
      'ada',
      'wren',
      'otis',
      'free-games',
      'dj-bot',
    ],
    roles: [
      { name: 'Porch keepers', color: '#f0a35c', people: ['maya', 'theo'] },
      { name: 'Night owls', color: '#a99be0', people: ['kofi', 'noor'] },
    ],
    categories: [
      {
        category: 'Conversations',
        type: 'Text',
        rooms: [
          { name: 'the-sofa', topic: 'Feet up. Anything goes.' },
          { name: 'kitchen-table', topic: 'Plans, shopping lists, and who owes whom a lemon.' },
          { name: 'film-shelf', topic: 'Saturdays, sofa, soup.' },
          { name: 'bot-corner', topic: 'They mean well.' },
        ],
      },
      {
        category: 'Hang out',
        type: 'Voice',
        rooms: [
          { name: 'Fireplace', roomTheme: 'Campfire' },
          { name: 'Night Lounge', roomTheme: 'NightLounge' },
          { name: 'Game table', roomTheme: 'GameRoom' },
        ],
      },
    ],
  },
  {
    name: 'Sunday League',
    iconColor: '#3f8f6a',
    owner: 'sam',
    members: ['theo', 'kofi', 'luca', 'priya'],
    roles: [{ name: 'Goalkeeper, allegedly', color: '#7fc08f', people: ['theo'] }],
    categories: [
      {
        category: 'Pitch',
        type: 'Text',
        rooms: [
          { name: 'match-day', topic: 'Sundays at ten. Bring both boots.' },
          { name: 'after-the-whistle', topic: 'Chips, knees and excuses.' },
        ],
      },
      { category: 'Bench', type: 'Voice', rooms: [{ name: 'Changing room', roomTheme: 'Lounge' }] },
    ],
  },
  {
    name: 'Night Owls',
    iconColor: '#6a5bb0',
    owner: 'noor',
    members: ['kofi', 'luca', 'sam', 'dj-bot'],
    roles: [],
    categories: [
      {
        category: 'After dark',
        type: 'Text',
        rooms: [
          { name: 'night-shift', topic: 'For everyone who is awake when it makes no sense.' },
          { name: 'now-playing', topic: 'One song each, no explaining.' },
        ],
      },
      { category: 'Rooms', type: 'Voice', rooms: [{ name: 'After Hours', roomTheme: 'NightLounge' }] },
    ],
  },
];

/** Who is in which voice channel. */
export const seats: readonly {
  readonly who: string;
  /**
   * Only the channel's name, without its server, so voice channels need different names across all
   * blueprints. Each person listed is the owner or a member of the server that has the channel.
   */
  readonly channel: string;
  readonly sharesScreen?: boolean;
  /** The person's seat in the channel's 3D room. */
  readonly roomSeat?: number;
}[] = [
  { who: 'noor', channel: 'Fireplace' },
  { who: 'theo', channel: 'Fireplace', sharesScreen: true },
  { who: 'ines', channel: 'Fireplace', roomSeat: 3 },
  { who: 'kofi', channel: 'After Hours' },
  { who: 'luca', channel: 'After Hours' },
];

/**
 * Returns the stored server itself, not a copy, so what callers add to its stickers or sounds goes
 * into the database. If several servers have the name, the first one added wins.
 */
export function getServerByName({ servers }: Database, name: string): StoredServer {
  const server = [...servers.values()].find(({ info }) => info.name === name);
  if (!server) throw new Error(`The household has no server ${name}.`);
  return server;
}
