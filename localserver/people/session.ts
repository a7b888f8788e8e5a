/*
 * Takes people from a sign-up or a password to an open session. `register` stores a pending
 * sign-up, and `verifyRegistration` turns it into an account once the e-mailed code is right.
 * `login` checks the password and either signs in or hands out a challenge, which
 * `completeMfaLogin` finishes. What has to be remembered between requests is in the maps of
 * `database.signIn`, under random tokens that the client sends back.
 */
import { randomUUID } from 'node:crypto';
import type { ApprovalAnswer, SessionAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { filled, flag, optional, orNull, record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { logRefusedSignIn, logSignIn } from '../installation/record/alerts.ts';
import { logEvent } from '../installation/record/auditLog.ts';
import { admitWithInvite, findOpenInvite } from '../installation/record/invites.ts';
import type { Handlers } from '../web/handlers.ts';
import type { ClientInfo } from '../web/http.ts';
import type { Account } from './accounts.ts';
import { addAccount, findByName, getAccount } from './directory.ts';
import { checkSecondFactor, needsSecondFactor, showNextCode, trustDevice } from './mfa.ts';
import { hashPassword, passwordMatches } from './passwords.ts';
import {
  checkPassword,
  createToken,
  endSession,
  getResetKey,
  openSession,
  redeemCode,
  renewSession,
  sendCode,
  setPassword,
} from './tokens.ts';

/** Every way to sign in ends here, so this refuses disabled accounts. */
function startSession(database: Database, account: Account, client: ClientInfo): SessionAnswer {
  // Callers have done their own checks by now, so only someone who passed them learns that the
  // account is disabled.
  if (account.isDisabled) {
    logEvent(database, 'auth.login_failed', { target: account, client, detail: 'Account disabled' });
    throw new Refusal(403, 'This account is disabled.');
  }
  logSignIn(database, account, client);
  return { ...openSession(database, account.id), user: account.profile };
}

/**
 * Accounts that aren't admitted yet get a request token instead of a session. `redeemInvite`
 * accepts that token later, so the person needn't enter the password again.
 */
function signIn(database: Database, account: Account, client: ClientInfo): SessionAnswer | ApprovalAnswer {
  if (account.admitted) return startSession(database, account, client);
  const requestToken = createToken();
  database.signIn.accessRequests.set(requestToken, account.id);
  return { awaitingApproval: true, requestToken };
}

function checkNewName(database: Database, userName: string) {
  // `\w` matches only ASCII letters, digits and the underscore here: `sam_1` passes, but `sa` is
  // too short and `zoë` has a letter outside the set.
  if (!/^\w{3,32}$/.test(userName))
    throw new Refusal(400, 'Usernames must be 3-32 characters: letters, numbers or _.');
  if (findByName(database, userName)) throw new Refusal(400, 'That username is taken.');
}

function checkSignupsOpen({ installation }: Database) {
  if (installation.signupsPaused) throw new Refusal(403, 'Sign-ups are paused. Please try again later.');
}

/**
 * Only checks the invite; `admitWithInvite` is what applies it. Server invites are real codes, so
 * they get their own message, and `otherwise` is added to that one alone.
 */
function checkInvite(database: Database, code: string, otherwise = '') {
  const invite = findOpenInvite(database, code);
  if (invite?.serverId)
    throw new Refusal(
      400,
      `That invite is for a server. You can use it once you have an account.${otherwise}`,
    );
  if (!invite) throw new Refusal(400, "That invite code isn't valid.");
}

/**
 * `verifyRegistration` must build the same `register:` key, or the code won't be found.
 */
function sendRegistrationCode(database: Database, token: string, email: string) {
  sendCode(database, email, `register:${token}`, 'Your Quorvel code');
}

export const sessionHandlers = {
  async register({ database, body }) {
    const {
      website,
      password,
      displayName,
      email = '',
      ...given
    } = body(
      record({
        inviteCode: orNull(text()),
        userName: text(),
        password: text(),
        displayName: optional(filled(64, 'Enter a display name.')),
        email: optional(text()),
        note: optional(text(280)),
        website: optional(text()),
      }),
    );
    // All checks come before the slow password hashing, so a refused form stores nothing.
    checkSignupsOpen(database);
    checkNewName(database, given.userName);
    checkPassword(password);
    if (!email.includes('@')) throw new Refusal(400, 'Enter an email address.');
    // The invite is optional. Without one, the account has to wait for approval, unless it's the
    // first.
    if (given.inviteCode)
      checkInvite(database, given.inviteCode, ' Leave the field empty to ask for an invite.');

    const pendingToken = createToken();
    // `website` is a honeypot: people never see it, and only bots fill it in. Bots get a normal response, but
    // can't complete the sign-up.
    if (!website) {
      const passwordHash = await hashPassword(password);
      // `given` no longer contains the password, which was taken out above, so only its hash is
      // kept. The username isn't reserved while the sign-up is pending.
      database.signIn.registrations.set(pendingToken, {
        ...given,
        note: given.note ?? '',
        id: randomUUID(),
        createdAt: new Date().toISOString(),
        email,
        displayName: displayName || given.userName,
        passwordHash,
      });
      sendRegistrationCode(database, pendingToken, email);
    }
    return { pendingToken, email };
  },

  resendRegistration({ database, body }) {
    const { token } = body(record({ token: text() }));
    const registration = database.signIn.registrations.get(token);
    if (!registration) throw new Refusal(400, 'This sign-up has expired.');
    // The token stays the same, so the client can go on with the sign-up it already started.
    sendRegistrationCode(database, token, registration.email);
    return { message: 'A new code is on its way.' };
  },

  verifyRegistration({ database, client, body }) {
    const { token, code } = body(record({ token: text(), code: text() }));
    // Sign-ups may have been paused since `register` ran.
    checkSignupsOpen(database);
    redeemCode(database, `register:${token}`, code);
    const registration = database.signIn.registrations.get(token);
    if (!registration) throw new Refusal(400, 'Invalid or expired code.');
    // Deletes this registration, and all others that were started with the same e-mail address.
    for (const [begun, { email }] of database.signIn.registrations)
      if (email.toLowerCase() === registration.email.toLowerCase())
        database.signIn.registrations.delete(begun);

    const { userName, displayName, email, passwordHash, note, inviteCode } = registration;
    // Two pending sign-ups can both ask for `sam`, and the first to be verified gets the name. The
    // other is refused here, after its registration was deleted, so that person must start again.
    checkNewName(database, userName);
    const request = { note, ip: client.ip };
    const account = addAccount(database, { userName, displayName, email, passwordHash, request });
    // The first account owns the installation. Everyone else needs an invite, or has to wait.
    account.admitted =
      account.profile.role === 'Owner' ||
      (inviteCode !== null && admitWithInvite(database, account, inviteCode));
    const type = account.admitted ? 'auth.signup' : 'auth.access_requested';
    logEvent(database, type, { actor: account, client });
    return signIn(database, account, client);
  },

  redeemInvite({ database, client, body }) {
    const { token, inviteCode } = body(record({ token: text(), inviteCode: text() }));
    checkSignupsOpen(database);
    checkInvite(database, inviteCode);
    const account = database.accounts.get(database.signIn.accessRequests.get(token) ?? '');
    // In the meantime, the owner may have approved the account, and the user may have set up an authenticator app. An
    // invite must not bypass the app.
    if (!account || account.secondFactor?.isOn)
      throw new Refusal(400, 'This request has expired. Please sign in again.');
    admitWithInvite(database, account, inviteCode);
    // Deleted only after the invite was accepted, so a mistyped code leaves the request open for
    // another try.
    database.signIn.accessRequests.delete(token);
    return startSession(database, account, client);
  },

  async login({ database, client, body }) {
    const { userName, password, trustedDeviceToken } = body(
      record({ userName: text(), password: text(), trustedDeviceToken: orNull(text()) }),
    );
    const account = findByName(database, userName);
    if (!account || !(await passwordMatches(password, account))) {
      // The name that was entered is logged only if no account has it, cut to 64 characters. The
      // answer is the same in both cases and doesn't say whether the account exists.
      logRefusedSignIn(database, client, account, account ? undefined : userName.slice(0, 64));
      throw new Refusal(401, 'Wrong username or password.');
    }
    // No code is needed if the account has no authenticator app, its setup wasn't completed, or
    // this device is trusted.
    if (!needsSecondFactor(database, account, trustedDeviceToken)) return signIn(database, account, client);
    const challengeToken = createToken();
    // The challenge records that the password was right, so the next step asks only for the code.
    database.signIn.challenges.set(challengeToken, account.id);
    showNextCode(database, account);
    return { mfaRequired: true, challengeToken };
  },

  completeMfaLogin({ database, client, body }) {
    const given = body(record({ challengeToken: text(), code: text(), trustDevice: flag }));
    const userId = database.signIn.challenges.get(given.challengeToken);
    if (!userId) throw new Refusal(400, 'This sign-in has expired. Please start again.');
    const account = getAccount(database, userId);
    // Throws if the code is wrong, before the challenge is deleted, so the person can try again
    // with the same token until too many wrong codes lock the account's second factor.
    checkSecondFactor(database, account, given.code, client);
    database.signIn.challenges.delete(given.challengeToken);
    const session = startSession(database, account, client);
    // Comes after `startSession`, so a disabled account can't get a device trusted. The token lets
    // later sign-ins skip the code for 30 days, or 2,592,000,000 ms.
    return given.trustDevice ? { ...session, trustedDeviceToken: trustDevice(database, userId) } : session;
  },

  googleConfig: () => ({ enabled: false }),

  refresh({ database, body }) {
    return renewSession(database, body(record({ refreshToken: text() })).refreshToken);
  },

  logout({ database, body }) {
    endSession(database, body(record({ refreshToken: text() })).refreshToken);
  },

  forgotPassword({ database, body }) {
    const account = findByName(database, body(record({ userName: text() })).userName);
    if (account) {
      // `resetWithOtp` looks the code up by the same `getResetKey`, so the two must stay in step.
      sendCode(database, account.profile.email, getResetKey(account), 'Reset your Quorvel password');
    }
    // The same message is returned whether or not the account was found.
    return { message: 'If that account exists, a code is on its way to its email address.' };
  },

  async resetWithOtp({ database, client, body }) {
    const given = body(record({ userName: text(), code: text(), newPassword: text() }));
    // Checked before the code is redeemed, so a password that breaks the rules doesn't use up the
    // attempt.
    checkPassword(given.newPassword);
    const account = findByName(database, given.userName);
    redeemCode(database, account ? getResetKey(account) : '', given.code);
    if (!account) return;
    // Runs only once the code has been accepted. This opens no session: the person signs in with
    // the new password, and still needs the authenticator app if it's on.
    setPassword(database, account, await hashPassword(given.newPassword));
    logEvent(database, 'auth.password_reset', { actor: account, client });
  },
} satisfies Handlers<typeof sessionEndpoints>;
