import { create } from 'zustand';
import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { showToast } from '#core/notifications/toastMessage.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';

type RecoveryCodes = {
  /** New codes, which are shown only once. Kept until the user confirms that they are saved. */
  readonly shown: readonly string[] | null;
  /** Continues what the user was about to do, such as signing out. Called when they confirm that the codes are saved. */
  readonly leaving: (() => void) | null;
};

export const useRecoveryCodes = create<RecoveryCodes>(() => ({ shown: null, leaving: null }));

warnBeforeUnload(() => useRecoveryCodes.getState().shown !== null);

/** Shows a toast if there are codes that may not be saved. Call this when the settings have closed. */
export function showUnseenCodes(): void {
  if (!useRecoveryCodes.getState().shown) return;
  showToast({
    title: 'You have new recovery codes',
    text: "Find them in Settings, Account & Security. They're shown only once, so save them before you close Quorvel.",
  });
}

/**
 * Call this for everything that closes the settings or the page. If there are codes that may not be saved, the settings ask
 * about them first, and open if necessary.
 */
export function confirmCodesThen(leave: () => void): void {
  if (!useRecoveryCodes.getState().shown) {
    leave();
    return;
  }
  useRecoveryCodes.setState({ leaving: leave });
  if (!useOpenDialogs.getState().settings) openDialog('settings', { page: 'account' });
}
