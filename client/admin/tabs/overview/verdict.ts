/*
 * Turns the numbers of the admin overview into a verdict on break-in signs and a list of tasks.
 * The server's counts are first matched with the client's own table of signs, and the verdict is
 * built from that matched list, so a type the table lacks can never change it. The tasks are
 * worked out separately, from other fields of the overview.
 */
import type { AdminOverview, BreachCount } from '#contract/installation/adminRecords.ts';
import { formatCount } from '#core/text/format.ts';
import type { AdminTarget } from '../../console/sections.ts';
import type { Tone } from '../../parts/tone.ts';
import { BREACH_SIGNS } from '../../words/breachSigns.ts';

/** Returns the signs of a break-in that this client knows, with the server's counts. */
export function getBreachSigns(breach: readonly BreachCount[]) {
  // `flatMap` maps and filters in one pass: an object becomes one entry, an empty array drops the
  // type.
  return breach.flatMap(({ type, count, last }) => {
    const sign = BREACH_SIGNS.get(type);
    // A count of zero wins over seriousness, so a serious sign that did not occur is still `ok`.
    const tone: Tone = count === 0 ? 'ok' : sign?.serious ? 'bad' : 'warn';
    // The table's fields are spread first, so the type, count and time from the server win over
    // fields of the same name.
    return sign ? { ...sign, type, count, last, tone } : [];
  });
}

/** Sums up the signs of a break-in in the last week. */
export function getVerdict(breach: readonly BreachCount[]): {
  readonly tone: 'ok' | 'warn' | 'bad';
  readonly title: string;
} {
  const seen = getBreachSigns(breach).filter(({ count }) => count > 0);
  // Adds up occurrences, not kinds of sign: one serious sign seen 2 times and another seen 3 times
  // give 5.
  const serious = seen.filter(sign => sign.serious).reduce((sum, { count }) => sum + count, 0);
  if (serious > 0) return { tone: 'bad', title: `${serious} break-in signs need a look` };
  if (seen.length > 0) return { tone: 'warn', title: 'Nothing serious. A few things to confirm' };
  return { tone: 'ok', title: 'All clear: no signs of a break-in' };
}

type Task = {
  readonly text: string;
  readonly tone?: Tone;
  /** Label of the button, and what it opens. */
  readonly action?: readonly [string, AdminTarget];
};

/** Returns the owner's tasks, the most urgent first. */
export function getTasks({ openReports, attention, alertEmail, users }: AdminOverview): readonly Task[] {
  const { flaggedFiles, accessRequests, pendingSignups, signupsPaused } = attention;
  // Nothing sorts this list later, so the position here is the order the owner sees. Each entry is
  // `false` when its condition does not hold.
  const all: readonly (Task | false)[] = [
    openReports > 0 && {
      text: `${formatCount(openReports, 'open report')} waiting for you`,
      tone: 'bad',
      action: ['Review', { tab: 'reports' }],
    },
    flaggedFiles > 0 && {
      text: `${formatCount(flaggedFiles, 'flagged file')} ${flaggedFiles === 1 ? 'is' : 'are'} still downloadable`,
      tone: 'bad',
      action: ['Open Files', { tab: 'files', files: 'flagged' }],
    },
    !alertEmail && { text: 'Alerts are not emailed: verify an email on your account', tone: 'warn' },
    users.noMfa > 0 && {
      text: `${formatCount(users.noMfa, 'account')} without MFA`,
      tone: 'warn',
      action: ['See who', { tab: 'users', users: 'no-mfa' }],
    },
    accessRequests > 0 && {
      text: `${formatCount(accessRequests, 'person is', 'people are')} asking to join`,
      tone: 'warn',
      action: ['Review', { tab: 'invites' }],
    },
    pendingSignups > 0 && {
      text: `${formatCount(pendingSignups, 'sign-up')} waiting for an email code`,
      action: ['Open Invites', { tab: 'invites' }],
    },
    signupsPaused && {
      text: 'Sign-ups are paused',
      tone: 'warn',
      action: ['Open Invites', { tab: 'invites' }],
    },
  ];
  // Keeps the order and drops the `false` entries; with nothing to do the result is an empty list.
  return all.filter(task => task !== false);
}
