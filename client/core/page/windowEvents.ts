import type { NavTarget } from '#contract/navTarget.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { ToastTarget } from '../notifications/toastMessage.ts';

/** What parts of the page that don't know each other tell the whole window, each with its detail. */
type WindowEvents = {
  /** The back button of the phone or the browser was pressed. A view that takes it cancels the event. */
  'quorvel:back': undefined;
  /** The phone shell's word that the app is active again. */
  'quorvel:native-wake': undefined;
  /** The phone shell's floating window for calls has opened or closed. */
  'quorvel:call-pip': { readonly active: boolean };
  'quorvel:call-pip-return': undefined;
  /** Where a tapped push leads. */
  'quorvel:push-nav': NavTarget;
  /** Asks the workspace to go there. */
  'quorvel:open-target': ToastTarget;
  /** The id of a direct conversation to open. */
  'quorvel:open-dm': string;
  /** The conversation on screen was chosen once more: one wants to write there. */
  'quorvel:write-on': undefined;
  /** Opens the answers to a message of the channel on screen. */
  'quorvel:open-thread': { readonly channelId: string; readonly messageId: number };
  /** The user's own 3D character was changed, maybe on another device. */
  'quorvel:character-refresh': undefined;
  /** What the user has just saved as their own 3D character. */
  'quorvel:character-saved': CharacterAppearance;
  'quorvel:announcement': undefined;
  /** Somebody leaves a den that they decorate. Who has unsaved changes cancels it, and calls one of these later. */
  'den:leave-request': { proceed(): void; stay?(): void };
  /** A change to the watch library has succeeded. */
  'watch-library-changed': undefined;
  /** A panel over a den has closed: the mouse looks around in the room again. */
  'den:resume-look': undefined;
};

type Detail<Name extends keyof WindowEvents> = undefined extends WindowEvents[Name]
  ? []
  : [detail: WindowEvents[Name]];

/** False when a listener has taken the event for itself by cancelling it. */
export function emitWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  ...[detail]: Detail<Name>
): boolean {
  return window.dispatchEvent(new CustomEvent(name, { detail, cancelable: true }));
}

/** Gives the function that ends it. */
export function subscribeWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  callback: (event: CustomEvent<WindowEvents[Name]>) => void,
): () => void {
  // The names are this table's own, so each comes with its detail.
  const listener = callback as EventListener;
  window.addEventListener(name, listener);
  return () => window.removeEventListener(name, listener);
}
