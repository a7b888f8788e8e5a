import type { User } from '#contract/people/session.ts';
import { wait, within } from '../async.ts';
import { reloadApp } from '../platform/reloadApp.ts';
import { api } from '../requests/api.ts';
import { belongTo, signedInUserId } from '../requests/signedInUser.ts';
import { askAhead } from '../requests/startAnswers.ts';

/**
 * The user of the stored session, or null. A server that cannot be reached gets four attempts. It always ends, since
 * nothing is on screen until it has.
 */
export async function restoreUser(): Promise<User | null> {
  for (let attempt = 0; attempt < 4; attempt += 1) {
    const outcome = await continueSession();
    if (outcome === 'none') return null;
    if (outcome === 'continued') {
      askAhead();
      return userOfSession();
    }
    await wait(1_500);
  }
  return null;
}

/**
 * Goes on trying behind the sign-in card, until somebody uses the card. Gives null when that happens, and when there is
 * no session left.
 */
export async function restoreUserLater(): Promise<User | null> {
  let isUsed = false;
  const use = ({ type, target }: Event) => {
    if (type === 'input' || (target as Element).closest('button, a')) isUsed = true;
  };
  document.addEventListener('input', use, true);
  document.addEventListener('click', use, true);
  try {
    for (;;) {
      const outcome = isUsed ? 'none' : await continueSession();
      const user = outcome === 'continued' ? await userOfSession() : null;
      if (isUsed || outcome === 'none') return null;
      if (user) return user;
      await wait(3_000);
    }
  } finally {
    document.removeEventListener('input', use, true);
    document.removeEventListener('click', use, true);
  }
}

async function continueSession(): Promise<'continued' | 'none' | 'later'> {
  try {
    if (await within(20_000, api.connectionToken())) return 'continued';
    // A refused token has been deleted by now.
    return (await api.hasSession()) ? 'later' : 'none';
  } catch {
    return 'later';
  }
}

async function userOfSession(): Promise<User | null> {
  const holder = signedInUserId();
  const user = await within(20_000, api.me()).catch(() => null);
  if (!user) return null;
  if (![holder, user.id].includes(signedInUserId())) {
    // Another window has signed them out meanwhile, and maybe somebody else in, whose page this is now.
    reloadApp();
    return null;
  }
  belongTo(user.id);
  return user;
}
