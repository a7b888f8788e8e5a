/*
 * Describes the twelve people of the demo household as plain data, without creating any accounts.
 * Each entry mixes ordinary user fields with details that belong elsewhere, such as the character,
 * profile extras, sticky notes and play times, so whoever reads the list has to split them up.
 * People refer to each other by `userName`, and pictures are given as bare file names.
 */
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { NoteColor, OwnProfileExtras } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import type { Connection } from '../hub/connections.ts';

/**
 * All fields of `User` are optional here, and the intersection then requires the few that every
 * person must have. Otis shows the minimum: two names, an accent color and a character. Presence
 * matters more than truthiness for the optional fields. An empty `online` object still means that
 * the person is online, as with Maya, and `denSeat: 0` is a real seat, so compare with undefined
 * instead of testing for a truthy value.
 */
type DemoPerson = Partial<User> & {
  /**
   * The key by which the other demo data finds this person: the authors of notes, the owners,
   * members and role holders in `blueprints`, the voice channel seats, and the creators of
   * stickers, films and sounds. Nothing checks these strings at compile time, so a renamed person
   * has to be renamed in all of those places too.
   */
  readonly userName: string;
  readonly displayName: string;
  /**
   * Everyone except Sam and Kofi wears the same color as `topColor`. The two values are written
   * out separately, so changing one does not change the other.
   */
  readonly accentColor: string;
  /** Set if the person is online, with what they are doing. */
  readonly online?: Partial<Pick<Connection, 'game' | 'track' | 'isAway'>>;
  /** The seat that the person is sitting on in their own den. */
  readonly denSeat?: number;
  /**
   * Required, but may be incomplete, so the reader has to supply the missing parts. Every entry
   * sets the colors of skin, hair and top. `body` appears only where it is `feminine`. Numbered
   * items of the head, face and hand come with their own color, such as Noor's `headItem: 9` with
   * `headColor`, and Ines's pet comes with a name.
   */
  readonly character: Partial<CharacterAppearance>;
  /**
   * `mood` holds either a word such as `cozy` or a single emoji, as Kofi and Ines have. `nowType`
   * and `nowText` are given together or not at all. Theo is the only one with extras but no
   * `bannerPreset`, as he has a picture in `banner` instead.
   */
  readonly extras?: Partial<OwnProfileExtras>;
  /** File name of one of the household's pictures. */
  readonly banner?: string;
  /**
   * A file name like `banner`, not a URL. Only Kofi has one.
   */
  readonly nameplate?: string;
  /** Sticky notes on the person's profile. */
  readonly notes?: readonly { readonly by: string; readonly color: NoteColor; readonly text: string }[];
  /** Minutes played, by game. */
  readonly played?: Readonly<Record<string, number>>;
};

/** The first one owns the installation. */
export const demoPeople: readonly DemoPerson[] = [
  {
    userName: 'maya',
    displayName: 'Maya',
    accentColor: '#d99a3a',
    customStatus: 'Decorating her den',
    badgeIcon: '🧡',
    badgeText: 'Keeper of the lamp',
    online: {},
    denSeat: 0,
    character: { body: 'feminine', skinColor: '#8a5a44', hairColor: '#1c1424', topColor: '#d99a3a' },
    extras: {
      bannerPreset: 'dusk',
      mood: 'cozy',
      nowType: 'reading',
      nowText: 'The instructions for the shelf',
    },
  },
  {
    userName: 'sam',
    displayName: 'Sam',
    accentColor: '#4a9b8f',
    customStatus: 'Slow evening, kettle on',
    character: {
      skinColor: '#e2a57f',
      hairColor: '#5b3a2b',
      top: 1,
      topColor: '#e5703f',
      bottomColor: '#2b2440',
      headItem: 1,
      headColor: '#3f8f7a',
    },
    extras: { bannerPreset: 'sunset', mood: 'chill', nowType: 'watching', nowText: 'The kettle' },
    notes: [
      { by: 'kofi', color: 'sky', text: 'Your knee called. It says thanks.' },
      { by: 'theo', color: 'yellow', text: 'Pancakes, ten out of ten.' },
    ],
    played: { 'Paper Harbor': 190, 'Kettle Kingdom': 80, 'Moth Hotel': 45, 'The Porch Quiz': 30 },
  },
  {
    userName: 'theo',
    displayName: 'Theo',
    accentColor: '#6d9455',
    customStatus: 'Owner of the ladder. The bench wobbles on purpose.',
    badgeIcon: '⚓',
    badgeText: 'Harbor pilot',
    online: { game: 'Paper Harbor' },
    character: { skinColor: '#f0c3a0', hairColor: '#c0492f', topColor: '#6d9455' },
    extras: {
      mood: 'gaming',
      nowType: 'reading',
      nowText: 'The offside rule, again',
      themeSongUrl: 'https://open.spotify.com/track/4PTG3Z6ehGkBFwjybzWkR8',
      themeSongTitle: 'Ten Past Two',
    },
    banner: 'banner-harbor.webp',
    notes: [
      { by: 'maya', color: 'yellow', text: 'Thank you for the level. The tool.' },
      { by: 'kofi', color: 'mint', text: 'Best goalkeeper we have. Only one, too.' },
      { by: 'sam', color: 'peach', text: 'Came for the ladder, stayed for the pancakes.' },
    ],
    played: { 'Paper Harbor': 2340, 'Moth Hotel': 210, 'Window Farm': 45 },
  },
  {
    userName: 'kofi',
    displayName: 'Kofi',
    accentColor: '#b98a5a',
    nameplate: 'nameplate-tide.webp',
    online: {
      track: { title: 'Slow Tide', artist: 'Marisol Vey', album: 'Slow Tide', artwork: 'album-night.webp' },
    },
    character: {
      skinColor: '#5a3a2e',
      hairColor: '#17121c',
      topColor: '#efe6da',
      heldItem: 2,
      heldColor: '#e5703f',
    },
    extras: { bannerPreset: 'latte', mood: '😋', nowType: 'listening', nowText: 'Side A, then the onions' },
  },
  {
    userName: 'noor',
    displayName: 'Noor',
    accentColor: '#8a76cf',
    status: 'dnd',
    online: {},
    character: {
      body: 'feminine',
      skinColor: '#c98f6b',
      hairColor: '#8a76cf',
      topColor: '#8a76cf',
      headItem: 9,
      headColor: '#f3effa',
    },
    extras: { bannerPreset: 'aurora', mood: 'focused', nowType: 'reading', nowText: 'My own references' },
  },
  {
    userName: 'ines',
    displayName: 'Ines',
    accentColor: '#6f9fc6',
    online: {},
    denSeat: 0,
    character: {
      body: 'feminine',
      skinColor: '#e8b594',
      hairColor: '#3a2450',
      topColor: '#6f9fc6',
      pet: 1,
      petName: 'Button',
    },
    extras: { bannerPreset: 'ocean', mood: '😺' },
    played: { 'Paper Harbor': 420 },
  },
  {
    userName: 'jonas',
    displayName: 'Jonas',
    accentColor: '#3f7f8f',
    customStatus: 'Back after tea',
    badgeIcon: '🫖',
    online: { isAway: true },
    character: {
      skinColor: '#f2cba8',
      hairColor: '#d98a3f',
      topColor: '#3f7f8f',
      faceItem: 1,
      faceColor: '#5b3a2b',
    },
    extras: { bannerPreset: 'ember', mood: 'sleepy' },
  },
  {
    userName: 'priya',
    displayName: 'Priya',
    accentColor: '#c65670',
    customStatus: 'Somewhere with trains',
    character: { body: 'feminine', skinColor: '#a06a4b', hairColor: '#221722', topColor: '#c65670' },
    extras: { bannerPreset: 'rose', nowType: 'reading', nowText: 'A timetable' },
  },
  {
    userName: 'ada',
    displayName: 'Ada',
    accentColor: '#a8527e',
    character: { body: 'feminine', skinColor: '#d9a98a', hairColor: '#7a2f4f', topColor: '#a8527e' },
    played: { 'Moth Hotel': 600 },
  },
  {
    userName: 'wren',
    displayName: 'Wren',
    accentColor: '#7a8f4a',
    customStatus: 'At sea, more or less',
    character: { body: 'feminine', skinColor: '#b97f5f', hairColor: '#d8cbb4', topColor: '#7a8f4a' },
  },
  {
    userName: 'otis',
    displayName: 'Otis',
    accentColor: '#9a6a4f',
    character: { skinColor: '#6e4636', hairColor: '#3a3036', topColor: '#9a6a4f' },
  },
  {
    userName: 'luca',
    displayName: 'Luca',
    accentColor: '#4f79b8',
    character: { skinColor: '#dba27f', hairColor: '#2c2320', topColor: '#4f79b8' },
    played: { 'Paper Harbor': 880 },
  },
];
