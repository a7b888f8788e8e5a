import { create } from 'zustand';
import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { tellNews } from '#core/notifications/news.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';

type RecoveryCodes = {
  /** Those that are shown right now, for the only time. No other page of the settings takes them away. */
  readonly shown: readonly string[] | null;
  /** What would, and waits until the person has said that they are saved. */
  readonly leaving: (() => void) | null;
};

export const useRecoveryCodes = create<RecoveryCodes>(() => ({ shown: null, leaving: null }));

askBeforeUnload(() => useRecoveryCodes.getState().shown !== null);

/** For codes that nobody sees, since the settings are closed. */
export function tellUnseenCodes(): void {
  if (!useRecoveryCodes.getState().shown) return;
  tellNews({
    title: 'You have new recovery codes',
    text: "Find them in Settings, Account & Security. They're shown only once, so save them before you close Quorvel.",
  });
}

/** For everything that ends the settings, or the page. The settings ask, so they open if they are not. */
export function leaveCodes(leave: () => void): void {
  if (!useRecoveryCodes.getState().shown) {
    leave();
    return;
  }
  useRecoveryCodes.setState({ leaving: leave });
  if (!useOpenDialogs.getState().settings) openDialog('settings', { page: 'account' });
}
