/** What the user wants of the screens that are shared in the room, by `screenIdOf`. */
export type ShareWish = {
  /** Chosen in the list. */
  readonly picked: string | null;
  /** On the television now. */
  readonly shown: string | null;
  /** Taken off it. */
  readonly off: string | null;
};

type Share = { readonly id: string };

/** The share that the list marks: on the television, or else the next to come there. */
export const chosenShare = <One extends Share>(shares: readonly One[], { picked, shown }: ShareWish) =>
  shares.find(({ id }) => id === shown) ?? shares.find(({ id }) => id === picked) ?? shares[0];

/** The share that belongs on the television. One that was taken off comes back only when it is asked for. */
export function shareToShow<One extends Share>(shares: readonly One[], wish: ShareWish): One | undefined {
  const chosen = chosenShare(shares, wish);
  return chosen?.id === wish.off ? undefined : chosen;
}
