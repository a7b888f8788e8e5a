/** Maximum length of a title. All lengths are in characters. */
export const SUGGESTION_TITLE_MAX = 80;
export const SUGGESTION_BODY_MAX = 1000;
/** Maximum length of the note on an idea's status. */
export const STATUS_NOTE_MAX = 200;

export const SUGGESTION_MAX_IMAGES = 4;
