const characters = new Intl.Segmenter();

/** Cuts a text to this length, but never in the middle of an emoji or another visible character. */
export const cutText = (text: string, longest: number): string =>
  text.slice(0, characters.segment(text).containing(longest)?.index);
