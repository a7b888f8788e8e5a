/** Small gifts that visitors can leave with a note, or instead of one. */
export const GUESTBOOK_GIFTS = ['🎁', '🌹', '🍪', '🧸', '🍀', '☕', '⭐', '🎈'] as const;

export type Gift = (typeof GUESTBOOK_GIFTS)[number];

export const GUESTBOOK_NOTE_MAX = 140;
