import type { ApprovalAnswer, SessionAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { flag, optional, orNull, Refusal, record, text } from '../checks.ts';
import type { Account, Database } from '../database.ts';
import type { Handlers } from '../web/handlers.ts';
import { accountById, addAccount, findByName } from './directory.ts';
import { checkSecondFactor, needsSecondFactor, trustDevice } from './mfa.ts';
import { hashPassword, passwordMatches } from './passwords.ts';
import {
  checkPassword,
  endAllSessions,
  endSession,
  newToken,
  openSession,
  redeemCode,
  renewSession,
  sendCode,
} from './tokens.ts';

function signIn(database: Database, account: Account): SessionAnswer | ApprovalAnswer {
  if (account.admitted) return { ...openSession(database, account.id), user: account.profile };
  const requestToken = newToken();
  database.signIn.accessRequests.set(requestToken, account.id);
  return { awaitingApproval: true, requestToken };
}

function checkNewName(database: Database, userName: string) {
  if (!/^\w{3,32}$/.test(userName)) throw new Refusal(400, 'Usernames have 3-32 letters, numbers or _.');
  if (findByName(database, userName)) throw new Refusal(400, 'That username is taken.');
}

function checkInvite(database: Database, code: string) {
  if (!database.signIn.inviteCodes.has(code)) throw new Refusal(400, 'That invite code does not work.');
}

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
        displayName: optional(text(64)),
        email: optional(text()),
        note: optional(text(280)),
        website: optional(text()),
      }),
    );
    checkNewName(database, given.userName);
    checkPassword(password);
    if (!email.includes('@')) throw new Refusal(400, 'Enter an email address.');
    if (given.inviteCode) checkInvite(database, given.inviteCode);

    const pendingToken = newToken();
    // People never see the `website` field: whoever fills it gets an answer that leads nowhere.
    if (!website) {
      const passwordHash = await hashPassword(password);
      database.signIn.registrations.set(pendingToken, {
        ...given,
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
    if (registration) sendRegistrationCode(database, token, registration.email);
    return { message: 'A new code is on its way.' };
  },

  verifyRegistration({ database, body }) {
    const { token, code } = body(record({ token: text(), code: text() }));
    redeemCode(database, `register:${token}`, code);
    const registration = database.signIn.registrations.get(token);
    if (!registration) throw new Refusal(400, 'Invalid or expired code.');
    database.signIn.registrations.delete(token);

    const { inviteCode, ...given } = registration;
    checkNewName(database, given.userName);
    const account = addAccount(database, given);
    // Whoever comes first owns the installation. Everybody else needs an invite, or waits.
    account.admitted =
      account.profile.role === 'Owner' ||
      (inviteCode !== null && database.signIn.inviteCodes.delete(inviteCode));
    return signIn(database, account);
  },

  redeemInvite({ database, body }) {
    const { token, inviteCode } = body(record({ token: text(), inviteCode: text() }));
    checkInvite(database, inviteCode);
    const userId = database.signIn.accessRequests.get(token);
    if (!userId) throw new Refusal(400, 'This request ended. Please sign in again.');
    database.signIn.inviteCodes.delete(inviteCode);
    database.signIn.accessRequests.delete(token);
    const account = accountById(database, userId);
    account.admitted = true;
    return { ...openSession(database, userId), user: account.profile };
  },

  async login({ database, body }) {
    const { userName, password, trustedDeviceToken } = body(
      record({ userName: text(), password: text(), trustedDeviceToken: orNull(text()) }),
    );
    const account = findByName(database, userName);
    // A 401 would make the client renew its session, so a wrong password is a 400.
    if (!account || !(await passwordMatches(password, account.passwordHash))) {
      throw new Refusal(400, 'Wrong username or password.');
    }
    if (!needsSecondFactor(database, account, trustedDeviceToken)) return signIn(database, account);
    const challengeToken = newToken();
    database.signIn.challenges.set(challengeToken, account.id);
    return { mfaRequired: true, challengeToken };
  },

  completeMfaLogin({ database, body }) {
    const given = body(record({ challengeToken: text(), code: text(), trustDevice: flag }));
    const userId = database.signIn.challenges.get(given.challengeToken);
    if (!userId) throw new Refusal(400, 'This sign-in ended. Please start again.');
    const account = accountById(database, userId);
    checkSecondFactor(account, given.code);
    database.signIn.challenges.delete(given.challengeToken);
    const session = { ...openSession(database, userId), user: account.profile };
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
      sendCode(database, account.profile.email, `reset:${account.id}`, 'Reset your Quorvel password');
    }
    return { message: 'If that account exists, a code is on its way to its email address.' };
  },

  async resetWithOtp({ database, body }) {
    const given = body(record({ userName: text(), code: text(), newPassword: text() }));
    checkPassword(given.newPassword);
    const account = findByName(database, given.userName);
    redeemCode(database, `reset:${account?.id}`, given.code);
    if (!account) return;
    account.passwordHash = await hashPassword(given.newPassword);
    endAllSessions(database, account.id);
  },
} satisfies Handlers<typeof sessionEndpoints>;
