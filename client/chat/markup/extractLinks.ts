import { type Piece, parseMessage } from './parseMessage.ts';

const getLinks = (pieces: readonly Piece[]): readonly string[] =>
  pieces.flatMap(piece => {
    // Skip spoilers, because a preview would reveal them.
    if (typeof piece === 'string' || piece.kind === 'spoiler') return [];
    if (piece.kind === 'link') return [piece.url];
    return 'inner' in piece ? getLinks(piece.inner) : [];
  });

const MAX_LINKS = 4;

/** Returns the first distinct links in a text, for previews. */
export const extractLinks = (text: string): readonly string[] =>
  [...new Set(getLinks(parseMessage(text, plain => [plain])))].slice(0, MAX_LINKS);
