import type { NavTarget } from '#contract/navTarget.ts';
import { emitWindowEvent } from '../page/windowEvents.ts';
import { getSignedInUserId } from '../requests/session/signedInUser.ts';

/** The window event, and the service worker's message to a page, that lead into the app. */
export const PUSH_NAV = 'quorvel:push-nav';

const TYPES: readonly NavTarget['type'][] = ['channel', 'voice', 'dm', 'call', 'friend-request'];

const idIn = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Where a push leads. It comes from outside, so it may be anything; null when it leads nowhere. */
function readPushTarget(data: unknown): NavTarget | null {
  if (typeof data !== 'object' || data === null) return null;
  const sent: Partial<Record<keyof NavTarget, unknown>> = data;
  const type = TYPES.find(known => known === sent.type);
  if (!type) return null;
  return {
    type,
    serverId: idIn(sent.serverId),
    channelId: idIn(sent.channelId),
    conversationId: idIn(sent.conversationId),
  };
}

/** Where a push leads that was pressed before the workspace was there, and who was signed in then. */
let waiting: { readonly target: NavTarget; readonly userId: string } | null = null;

/** Goes where a push leads, if anywhere, as soon as the workspace is there. That takes the event for itself. */
export function openPushData(data: unknown): void {
  const target = readPushTarget(data);
  if (target && emitWindowEvent(PUSH_NAV, target)) waiting = { target, userId: getSignedInUserId() };
}

/** For the workspace, when it is there. A push for one user is ignored for the next one. */
export function consumePendingPush(): NavTarget | null {
  const pressed = waiting;
  waiting = null;
  return pressed && pressed.userId !== '' && pressed.userId === getSignedInUserId() ? pressed.target : null;
}
