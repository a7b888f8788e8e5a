import type { ModerationEntry } from '#contract/places/roles.ts';
import { Failure, getFailureText } from '#core/requests/failure.ts';
import { shortDateTime } from '#core/text/format.ts';

/** Time that members wait between two messages, in seconds. */
export const SLOWMODE_OPTIONS = [
  ['Off', 0],
  ['5 seconds', 5],
  ['15 seconds', 15],
  ['30 seconds', 30],
  ['1 minute', 60],
  ['5 minutes', 300],
  ['1 hour', 3600],
] as const;

/** Time during which a member can't post, in minutes. */
export const TIMEOUT_OPTIONS = [
  ['Clear timeout', 0],
  ['10 minutes', 10],
  ['1 hour', 60],
  ['1 day', 1440],
  ['1 week', 10080],
] as const;

const MODERATION_VERBS: Partial<Record<string, string>> = {
  timeout: 'timed out',
  timeout_clear: 'cleared the timeout of',
  ban: 'banned',
  unban: 'unbanned',
  slowmode: 'changed slowmode',
  message_delete: 'deleted a message by',
};

/** Describes a log entry. Shown after the moderator's name. */
export function getModerationText({ action, target, detail, createdAt }: ModerationEntry): string {
  const what = [MODERATION_VERBS[action] ?? action, target, detail && `(${detail})`]
    .filter(Boolean)
    .join(' ');
  return `${what} · ${shortDateTime(createdAt)}`;
}

/** Returns why a moderator's action failed. */
export function serverErrorText(failure: unknown): string {
  const isForbidden = failure instanceof Failure && failure.status === 403;
  return isForbidden
    ? 'You don’t have permission to do that.'
    : getFailureText(failure, 'Something went wrong.');
}
