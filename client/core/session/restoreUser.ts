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
 * Goes on trying behind the sign-in card, until somebody uses the card, and then gives null. While there is no session, it
 * waits for one that another window opens.
 */
export async function restoreUserLater(): Promise<User | null> {
  let isUsed = false;
  let lookAgain: () => void = () => undefined;
  const use = ({ type, target }: Event) => {
    if (type !== 'input' && !(target as Element).closest('button, a')) return;
    isUsed = true;
    lookAgain();
  };
  const hearWindows = () => lookAgain();
  document.addEventListener('input', use, true);
  document.addEventListener('click', use, true);
  addEventListener('storage', hearWindows);
  try {
    while (!isUsed) {
      const changed = new Promise<void>(resolve => {
        lookAgain = resolve;
      });
      const outcome = await continueSession();
      const user = outcome === 'continued' ? await userOfSession() : null;
      if (isUsed) return null;
      if (user) return user;
      await (outcome === 'none' ? changed : wait(3_000));
    }
    return null;
  } finally {
    removeEventListener('storage', hearWindows);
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
