/** In characters. */
export const SUGGESTION_TITLE_MAX = 80;
export const SUGGESTION_BODY_MAX = 1000;
/** Of a moderator's word to everyone. */
export const STATUS_NOTE_MAX = 200;

export const SUGGESTION_MAX_IMAGES = 4;
