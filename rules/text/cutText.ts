const characters = new Intl.Segmenter();

/** A text of at most that length, cut between characters as people see them: half an emoji would stay for ever. */
export const cutText = (text: string, longest: number): string =>
  text.slice(0, characters.segment(text).containing(longest)?.index);
