/*
 * Holds the texts of the release dialog as plain data, typed so that a missing field fails to
 * compile. Only the version comes from elsewhere, which keeps it equal to that of the running app;
 * the date and the texts are edited by hand. The dialog keeps the order of both lists.
 */
import { APP_VERSION } from '#core/platform/appVersion.ts';

/**
 * One card in the dialog. Its place in the list, not a field, gives it its number, so moving an
 * entry renumbers those around it.
 */
export type ReleaseFeature = {
  /**
   * Also identifies the card when React renders the list, so two features in the same list need
   * different titles.
   */
  readonly title: string;
  readonly description: string;
  /** Names of screens, joined by ` > `. */
  readonly where: string;
  /**
   * A short label beside the number. Several features may share one, as the two with `Chat` do.
   */
  readonly tag: string;
  /** Listed separately, for users of this platform. */
  readonly platform?: 'windows' | 'android';
};

type ReleaseNotes = {
  /**
   * Without a leading `v`, which the dialog adds itself.
   */
  readonly version: string;
  /** Year, month and day, such as `2026-11-30`. */
  readonly date: string;
  /**
   * The main heading of the dialog, with `summary` as the paragraph below it.
   */
  readonly name: string;
  readonly summary: string;
  /**
   * Those without a `platform` form the main list. With none of these, that list and its heading
   * are left out.
   */
  readonly features: readonly ReleaseFeature[];
  /**
   * Each text is also its React key, so no two may be the same. An empty array removes both the
   * section and the button that jumps to it.
   */
  readonly fixes: readonly string[];
};

/** Changes in this version. Loaded together with the dialog that shows them. */
export const RELEASE_NOTES: ReleaseNotes = {
  version: APP_VERSION,
  date: '2026-11-30',
  name: 'Less searching. More together.',
  summary:
    'Rooms, people and the things you share are now right where you look first, so your evening starts sooner.',
  features: [
    {
      title: 'Everything has a home',
      description: "See at a glance which rooms your friends are in, who's around and what to do next.",
      where: 'Home > For you',
      tag: 'Navigation',
    },
    {
      title: 'Your people, not just a list',
      description:
        'The members of a server are grouped by their roles, and those who are online hang out together at the top.',
      where: 'Server > Your people',
      tag: 'People',
    },
    {
      title: 'Give your side panels more room',
      description: 'Drag the edge of a side panel to resize it. Double-click the edge to reset it.',
      where: 'Server > Your people',
      tag: 'Layout',
    },
    {
      title: 'Catch up on games and watches',
      description:
        'See what your friends are playing now, and what they played or watched in the last 30 days.',
      where: 'Server > Your people > Activity',
      tag: 'Activity',
    },
    {
      title: 'Keep a collection someone shared',
      description:
        'Save a shared collection of movies and TV shows, and open it again whenever you need an idea.',
      where: 'Home > Watch > Saved',
      tag: 'Watch',
    },
    {
      title: 'Reply with your voice',
      description: 'Record a voice message right where you write, up to five minutes long.',
      where: 'Chat > Record a voice message',
      tag: 'Chat',
    },
    {
      title: "A quieter way to see who's read it",
      description: 'Your latest message shows who has actually seen it.',
      where: 'Chat > Your latest message',
      tag: 'Chat',
    },
  ],
  fixes: [
    'Messages no longer go missing from a conversation after you have been offline for a long time.',
    'Text and files that you add during an upload stay in the message field.',
    "Messages that can't be sent go back to the message field instead of disappearing.",
    'Opening Quorvel in two tabs at once no longer signs you out.',
    'A channel that you mute while Quorvel is reconnecting stays muted.',
    'Loading older messages keeps your place even if someone posts at the same time.',
  ],
};
