import type { DenItemType } from '#contract/places/denLayout.ts';

type DenAction = 'guestbook' | 'confetti' | 'stargaze' | 'photo' | 'feed';

type DenInteraction = {
  readonly action: DenAction;
  /** An emoji that is shown above the piece as a hint, and the height of the emoji. */
  readonly emoji: string;
  readonly hintY: number;
  /** Shown on hover. */
  readonly tip: string;
  /** Shown as a prompt to someone who is standing near the piece. */
  readonly use: string;
};

/** Furniture that everyone in a den can use with a click. */
export const DEN_INTERACTIONS: { readonly [Type in DenItemType]?: DenInteraction } = {
  mailbox: {
    action: 'guestbook',
    emoji: '✉️',
    hintY: 1.55,
    tip: '✉️ Mailbox · click to open the guestbook',
    use: '✉️ Open the guestbook',
  },
  confettiCannon: {
    action: 'confetti',
    emoji: '🎉',
    hintY: 1.15,
    tip: '🎉 Confetti cannon · click to fire',
    use: '🎉 Fire the confetti cannon',
  },
  telescope: {
    action: 'stargaze',
    emoji: '🔭',
    hintY: 1.5,
    tip: '🔭 Telescope · click to look at the night sky',
    use: '🔭 Look through the telescope',
  },
  photoBooth: {
    action: 'photo',
    emoji: '📸',
    hintY: 2.45,
    tip: '📸 Photo booth · click for a picture of the room',
    use: '📸 Take a photo',
  },
  fishTank: {
    action: 'feed',
    emoji: '🐟',
    hintY: 1.55,
    tip: '🐟 Fish tank · click to feed the fish',
    use: '🐟 Feed the fish',
  },
};
