import { type Piece, parseMessage } from './parseMessage.ts';

const linksIn = (pieces: readonly Piece[]): readonly string[] =>
  pieces.flatMap(piece => {
    // A card would give away what is covered.
    if (typeof piece === 'string' || piece.kind === 'spoiler') return [];
    if (piece.kind === 'link') return [piece.url];
    return 'inner' in piece ? linksIn(piece.inner) : [];
  });

/** The first distinct links that a text shows, for their previews. */
export const extractLinks = (text: string, limit = 4): readonly string[] =>
  [...new Set(linksIn(parseMessage(text, plain => [plain])))].slice(0, limit);
