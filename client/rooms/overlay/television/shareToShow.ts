/** The user's choices about the screens shared in the room. Contains IDs from `screenIdOf`. */
export type ShareWish = {
  /** Selected in the list. */
  readonly picked: string | null;
  /** Currently on the TV. */
  readonly shown: string | null;
  /** Taken off the TV by the user. */
  readonly off: string | null;
};

type Share = { readonly id: string };

/** Returns the screen that is marked in the list: the one on the TV, or the next one to appear there. */
export const chosenShare = <One extends Share>(shares: readonly One[], { picked, shown }: ShareWish) =>
  shares.find(({ id }) => id === shown) ?? shares.find(({ id }) => id === picked) ?? shares[0];

/** Returns the screen that should be on the TV. A screen that the user took off only comes back if the user selects it. */
export function shareToShow<One extends Share>(shares: readonly One[], choice: ShareWish): One | undefined {
  const chosen = chosenShare(shares, choice);
  return chosen?.id === choice.off ? undefined : chosen;
}
