/*
 * Lists the made-up people, and one bot, that live in this household, as plain data without any
 * logic. Their order matters, because the first entry has a special role.
 */
import type { User } from '../../contract/people/session.ts';
import type { Connection } from '../hub.ts';

/**
 * Three fields are required, and everything else from User may be left out. For home, an empty
 * object differs from a missing one: with {} the person is in but busy with nothing, and without
 * the field they are out. The game, track, den and away fields are those of a hub connection, so
 * their shape follows that type. An entry can set its own id, as the bot does.
 */
type Neighbour = Partial<User> & {
  readonly userName: string;
  readonly displayName: string;
  readonly accentColor: string;
  /** What this person is busy with. People without it are out. */
  readonly home?: Partial<Pick<Connection, 'game' | 'track' | 'inOwnDen' | 'isAway'>>;
};

/** The first one owns the installation. */
export const neighbours: readonly Neighbour[] = [
  {
    userName: 'maya',
    displayName: 'Maya',
    accentColor: '#d99a3a',
    customStatus: 'Decorating her den',
    badgeIcon: '🧡',
    badgeText: 'Keeper of the lamp',
    home: { inOwnDen: true },
  },
  { userName: 'sam', displayName: 'Sam', accentColor: '#4a9b8f', customStatus: 'Slow evening, kettle on' },
  { userName: 'theo', displayName: 'Theo', accentColor: '#6d9455', home: { game: 'Paper Harbor' } },
  {
    userName: 'kofi',
    displayName: 'Kofi',
    accentColor: '#b98a5a',
    home: { track: { title: 'Slow Tide', artist: 'Marisol Vey', album: 'Slow Tide' } },
  },
  { userName: 'noor', displayName: 'Noor', accentColor: '#8a76cf', status: 'dnd', home: {} },
  { userName: 'ines', displayName: 'Ines', accentColor: '#6f9fc6', home: { inOwnDen: true } },
  {
    userName: 'jonas',
    displayName: 'Jonas',
    accentColor: '#3f7f8f',
    customStatus: 'Back after tea',
    badgeIcon: '🫖',
    home: { isAway: true },
  },
  { userName: 'priya', displayName: 'Priya', accentColor: '#c65670', customStatus: 'Somewhere with trains' },
  { userName: 'ada', displayName: 'Ada', accentColor: '#a8527e' },
  { userName: 'luca', displayName: 'Luca', accentColor: '#4f79b8' },
  {
    id: 'd7b1f3a2-0d10-4a00-8000-5e0000000f00',
    userName: 'freegames',
    displayName: 'Free Games',
    accentColor: '#f2a900',
    isBot: true,
  },
];
