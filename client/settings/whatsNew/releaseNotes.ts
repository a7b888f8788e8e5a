import { APP_VERSION } from '#core/platform/appVersion.ts';

export type ReleaseFeature = {
  readonly title: string;
  readonly description: string;
  /** Screen names joined by ` > `. */
  readonly where: string;
  readonly emoji: string;
  readonly tag: string;
  /** Listed apart, for this platform's users. */
  readonly platform?: 'windows' | 'android';
};

type ReleaseNotes = {
  readonly version: string;
  /** Year, month and day. */
  readonly date: string;
  readonly name: string;
  readonly summary: string;
  readonly visual: string;
  readonly features: readonly ReleaseFeature[];
  readonly fixes: readonly string[];
};

/** What is new in this version. Loads with the dialog that shows it. */
export const RELEASE_NOTES: ReleaseNotes = {
  version: APP_VERSION,
  date: '2026-11-30',
  name: 'Less searching. More together.',
  summary:
    'Rooms, people and the things you share are now where you look for them first, so that the evening starts sooner.',
  visual: 'lounge',
  features: [
    {
      title: 'Everything has a home',
      description:
        'One page greets you with the rooms your friends are in, the people who are around and a tile for whatever you do next.',
      where: 'Home > For you',
      emoji: '🧭',
      tag: 'Navigation',
    },
    {
      title: 'Your people, not just a list',
      description:
        'The members of a server are grouped by their roles, and those who are online hang out together at the top.',
      where: 'Server > Your people',
      emoji: '👥',
      tag: 'People',
    },
    {
      title: 'Give your side panels more room',
      description:
        'Drag the edge of a side panel to the width you like. A double-click on the edge brings the usual width back.',
      where: 'Server > Your people',
      emoji: '↔️',
      tag: 'Layout',
    },
    {
      title: 'Catch up on games and watches',
      description:
        'See what your friends are playing now, and what they played or watched in the last 30 days.',
      where: 'Server > Your people > Activity',
      emoji: '🎮',
      tag: 'Activity',
    },
    {
      title: 'Keep a collection someone shared',
      description:
        'Save a shared collection of films and shows, and open it again whenever you need an idea.',
      where: 'Home > Watch > Saved',
      emoji: '🔖',
      tag: 'Watch',
    },
    {
      title: 'Reply with your voice',
      description: 'Record a voice message right where you write. It takes up to five minutes.',
      where: 'Chat > Record a voice message',
      emoji: '🎙️',
      tag: 'Chat',
    },
    {
      title: "A quieter way to see who's read it",
      description: 'Your latest message shows the faces of those who have really had it on their screen.',
      where: 'Chat > Your latest message',
      emoji: '✓',
      tag: 'Chat',
    },
  ],
  fixes: [
    'After a long time offline, no message is missing from the middle of a conversation.',
    'Text and files that you add during an upload stay in the message field.',
    'A message that cannot be sent comes back into the message field instead of vanishing.',
    'Opening Quorvel in two tabs at once no longer signs you out.',
    'A channel that you mute while Quorvel is reconnecting stays muted.',
    'Loading older messages keeps your place when somebody writes at the same moment.',
  ],
};
