import type { ApprovalAnswer, SessionAnswer, sessionEndpoints } from '#contract/people/session.ts';
import { flag, optional, orNull, Refusal, record, text } from '../checks.ts';
import type { Account, House } from '../house.ts';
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

function signIn(house: House, account: Account): SessionAnswer | ApprovalAnswer {
  if (account.admitted) return { ...openSession(house, account.id), user: account.profile };
  const requestToken = newToken();
  house.signIn.accessRequests.set(requestToken, account.id);
  return { awaitingApproval: true, requestToken };
}

function checkNewName(house: House, userName: string) {
  if (!/^\w{3,32}$/.test(userName)) throw new Refusal(400, 'Usernames have 3-32 letters, numbers or _.');
  if (findByName(house, userName)) throw new Refusal(400, 'That username is taken.');
}

function checkInvite(house: House, code: string) {
  if (!house.signIn.inviteCodes.has(code)) throw new Refusal(400, 'That invite code does not work.');
}

function sendRegistrationCode(house: House, token: string, email: string) {
  sendCode(house, email, `register:${token}`, 'Your Quorvel code');
}

export const sessionHandlers = {
  async register({ house, body }) {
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
    checkNewName(house, given.userName);
    checkPassword(password);
    if (!email.includes('@')) throw new Refusal(400, 'Enter an email address.');
    if (given.inviteCode) checkInvite(house, given.inviteCode);

    const pendingToken = newToken();
    // People never see the `website` field: whoever fills it gets an answer that leads nowhere.
    if (!website) {
      const passwordHash = await hashPassword(password);
      house.signIn.registrations.set(pendingToken, {
        ...given,
        email,
        displayName: displayName || given.userName,
        passwordHash,
      });
      sendRegistrationCode(house, pendingToken, email);
    }
    return { pendingToken, email };
  },

  resendRegistration({ house, body }) {
    const { token } = body(record({ token: text() }));
    const registration = house.signIn.registrations.get(token);
    if (registration) sendRegistrationCode(house, token, registration.email);
    return { message: 'A new code is on its way.' };
  },

  verifyRegistration({ house, body }) {
    const { token, code } = body(record({ token: text(), code: text() }));
    redeemCode(house, `register:${token}`, code);
    const registration = house.signIn.registrations.get(token);
    if (!registration) throw new Refusal(400, 'Invalid or expired code.');
    house.signIn.registrations.delete(token);

    const { inviteCode, ...given } = registration;
    checkNewName(house, given.userName);
    const account = addAccount(house, given);
    // Whoever comes first owns the installation. Everybody else needs an invite, or waits.
    account.admitted =
      account.profile.role === 'Owner' ||
      (inviteCode !== null && house.signIn.inviteCodes.delete(inviteCode));
    return signIn(house, account);
  },

  redeemInvite({ house, body }) {
    const { token, inviteCode } = body(record({ token: text(), inviteCode: text() }));
    checkInvite(house, inviteCode);
    const userId = house.signIn.accessRequests.get(token);
    if (!userId) throw new Refusal(400, 'This request ended. Please sign in again.');
    house.signIn.inviteCodes.delete(inviteCode);
    house.signIn.accessRequests.delete(token);
    const account = accountById(house, userId);
    account.admitted = true;
    return { ...openSession(house, userId), user: account.profile };
  },

  async login({ house, body }) {
    const { userName, password, trustedDeviceToken } = body(
      record({ userName: text(), password: text(), trustedDeviceToken: orNull(text()) }),
    );
    const account = findByName(house, userName);
    // A 401 would make the client renew its session, so a wrong password is a 400.
    if (!account || !(await passwordMatches(password, account.passwordHash))) {
      throw new Refusal(400, 'Wrong username or password.');
    }
    if (!needsSecondFactor(house, account, trustedDeviceToken)) return signIn(house, account);
    const challengeToken = newToken();
    house.signIn.challenges.set(challengeToken, account.id);
    return { mfaRequired: true, challengeToken };
  },

  completeMfaLogin({ house, body }) {
    const given = body(record({ challengeToken: text(), code: text(), trustDevice: flag }));
    const userId = house.signIn.challenges.get(given.challengeToken);
    if (!userId) throw new Refusal(400, 'This sign-in ended. Please start again.');
    const account = accountById(house, userId);
    checkSecondFactor(account, given.code);
    house.signIn.challenges.delete(given.challengeToken);
    const session = { ...openSession(house, userId), user: account.profile };
    return given.trustDevice ? { ...session, trustedDeviceToken: trustDevice(house, userId) } : session;
  },

  googleConfig: () => ({ enabled: false }),

  refresh({ house, body }) {
    return renewSession(house, body(record({ refreshToken: text() })).refreshToken);
  },

  logout({ house, body }) {
    endSession(house, body(record({ refreshToken: text() })).refreshToken);
  },

  forgotPassword({ house, body }) {
    const account = findByName(house, body(record({ userName: text() })).userName);
    if (account) {
      sendCode(house, account.profile.email, `reset:${account.id}`, 'Reset your Quorvel password');
    }
    return { message: 'If that account exists, a code is on its way to its email address.' };
  },

  async resetWithOtp({ house, body }) {
    const given = body(record({ userName: text(), code: text(), newPassword: text() }));
    checkPassword(given.newPassword);
    const account = findByName(house, given.userName);
    redeemCode(house, `reset:${account?.id}`, given.code);
    if (!account) return;
    account.passwordHash = await hashPassword(given.newPassword);
    endAllSessions(house, account.id);
  },
} satisfies Handlers<typeof sessionEndpoints>;
