import { NAV_TARGET_TYPES, type NavTarget } from '#contract/navTarget.ts';
import { anyText, oneOf, record, validOr } from '#rules/checks.ts';
import { emitWindowEvent } from '../page/windowEvents.ts';

/** Name of the window event that opens the target of a push. The service worker's message to a page has the same name. */
export const PUSH_NAV = 'quorvel:push-nav';

const idOrNothing = (value: unknown) => validOr(anyText, value, undefined);

/** The target of a push. The data of pushes without a target can be anything. */
const pushTarget = record<NavTarget>({
  type: oneOf(...NAV_TARGET_TYPES),
  serverId: idOrNothing,
  channelId: idOrNothing,
  conversationId: idOrNothing,
});

/** The target of a push that the user opened before the workspace was ready. */
let pendingTarget: NavTarget | null = null;

/**
 * Opens the target of a push, if it has one. The workspace handles the event and cancels it. If the workspace isn't ready
 * yet, the target is kept for it.
 */
export function openPushData(data: unknown): void {
  const target = validOr(pushTarget, data, null);
  if (target && emitWindowEvent(PUSH_NAV, target)) pendingTarget = target;
}

/** Returns the target that was kept for the workspace. */
export function consumePendingPush(): NavTarget | null {
  const target = pendingTarget;
  pendingTarget = null;
  return target;
}
