/** The user's choices about the screens shared in the room. Contains IDs from `getScreenId`. */
export type ShareChoice = {
  /** The screen that the user selected in the list. */
  readonly picked: string | null;
  readonly shown: string | null;
  /** The screen that the user took off the TV. */
  readonly off: string | null;
};

type Share = { readonly id: string };

/** Returns the screen that is marked in the list: the one on the TV, the one that the user selected, or the first one. */
export const getChosenShare = <One extends Share>(shares: readonly One[], { picked, shown }: ShareChoice) =>
  shares.find(({ id }) => id === shown) ?? shares.find(({ id }) => id === picked) ?? shares[0];

/** Returns the screen that should be on the TV. A screen that the user took off only comes back if the user selects it. */
export function getShareToShow<One extends Share>(
  shares: readonly One[],
  choice: ShareChoice,
): One | undefined {
  const chosen = getChosenShare(shares, choice);
  return chosen?.id === choice.off ? undefined : chosen;
}
