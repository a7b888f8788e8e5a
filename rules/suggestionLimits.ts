/** The longest title, in characters like the other limits. */
export const SUGGESTION_TITLE_MAX = 80;
export const SUGGESTION_BODY_MAX = 1000;
/** The longest note on an idea's status. */
export const STATUS_NOTE_MAX = 200;

export const SUGGESTION_MAX_IMAGES = 4;
