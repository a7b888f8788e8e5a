/** Markup inside of which markup applies again. */
export type Style = 'spoiler' | 'strike' | 'bold' | 'underline' | 'emphasis';

/** What a message's text consists of. Plain text is shown as it is, line breaks and blanks included. */
export type Piece =
  | string
  | { readonly kind: 'link'; readonly url: string }
  | { readonly kind: 'mention'; readonly name: string }
  | { readonly kind: 'code'; readonly text: string }
  | { readonly kind: Style | 'quote'; readonly inner: readonly Piece[] };

/** Cuts text in which no more markup is to be found. */
export type Leaf = (text: string) => readonly Piece[];
