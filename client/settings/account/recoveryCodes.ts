import { create } from 'zustand';

type RecoveryCodes = {
  /** Those that are shown right now, for the only time. No other page of the settings takes them away. */
  readonly shown: readonly string[] | null;
  /** What would, and waits until the person has said that they are saved. */
  readonly leaving: (() => void) | null;
};

export const useRecoveryCodes = create<RecoveryCodes>(() => ({ shown: null, leaving: null }));

/** For everything that ends the settings. */
export function leaveCodes(leave: () => void): void {
  if (useRecoveryCodes.getState().shown) useRecoveryCodes.setState({ leaving: leave });
  else leave();
}
