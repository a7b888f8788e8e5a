import type { NavTarget } from '#contract/navTarget.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';

/** Events for the whole window, between parts of the page that don't know each other. Each has its own type of detail. */
type WindowEvents = {
  /** The back button of the phone or browser was pressed. A view that handles this cancels the event. */
  'quorvel:back': undefined;
  /** The phone app is active again. */
  'quorvel:native-wake': undefined;
  /** The phone app's floating window for calls was opened or closed. */
  'quorvel:call-pip': { readonly active: boolean };
  'quorvel:call-pip-return': undefined;
  /** The target of a tapped push notification. */
  'quorvel:push-nav': NavTarget;
  /** Makes the workspace open this target. */
  'quorvel:open-target': NavTarget;
  /** The id of a direct conversation to open. */
  'quorvel:open-dm': string;
  /** The open conversation was selected again, so its message field gets the focus. */
  'quorvel:write-on': undefined;
  /** Opens the replies to a message in the channel on screen. */
  'quorvel:open-thread': { readonly channelId: string; readonly messageId: number };
  /** The user's own 3D character was changed, maybe on another device. */
  'quorvel:character-refresh': undefined;
  /** The user's own 3D character, which was just saved. */
  'quorvel:character-saved': CharacterAppearance;
  'quorvel:announcement': undefined;
  /**
   * The user is about to leave the den that they are decorating. If there are unsaved changes, the den cancels the event
   * and calls one of these functions later.
   */
  'den:leave-request': { proceed(): void; stay?(): void };
  /** A change to the watch library has succeeded. */
  'watch-library-changed': undefined;
  /** A panel over a den was closed, so the mouse turns the view again. */
  'den:resume-look': undefined;
};

type Detail<Name extends keyof WindowEvents> = undefined extends WindowEvents[Name]
  ? []
  : [detail: WindowEvents[Name]];

/** Returns false if a listener has cancelled the event, which means that the listener handles it. */
export function emitWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  ...[detail]: Detail<Name>
): boolean {
  return window.dispatchEvent(new CustomEvent(name, { detail, cancelable: true }));
}

export function subscribeWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  callback: (event: CustomEvent<WindowEvents[Name]>) => void,
): () => void {
  // `name` is a key of `WindowEvents`, so the event always has the matching detail.
  const listener = callback as EventListener;
  window.addEventListener(name, listener);
  return () => window.removeEventListener(name, listener);
}
