/** The small things that visitors can leave beside a note, or in its place. */
export const GUESTBOOK_GIFTS = ['🎁', '🌹', '🍪', '🧸', '🍀', '☕', '⭐', '🎈'] as const;

export type Gift = (typeof GUESTBOOK_GIFTS)[number];

export const GUESTBOOK_NOTE_MAX = 140;
