import { get, post } from '../endpoint.ts';

/** The status that people can choose for themselves. */
export type ChosenStatus = 'online' | 'idle' | 'dnd';

/** A person, as others see them. */
export type PublicUser = {
  readonly id: string;
  readonly userName: string;
  readonly displayName: string;
  readonly avatarUrl: string | null;
  readonly bannerUrl: string | null;
  readonly nameplateUrl: string | null;
  readonly accentColor: string;
  readonly bannerColor: string | null;
  readonly customStatus: string | null;
  readonly badgeText: string | null;
  readonly badgeIcon: string | null;
  readonly badgeColor: string | null;
  readonly isBot: boolean;
};

/** The fields that are needed to show a person. */
export const PERSON = {
  id: 'text',
  userName: 'name',
  displayName: 'name',
  accentColor: 'color',
  bannerColor: 'color',
  badgeColor: 'color',
  bannerUrl: 'text or null',
  nameplateUrl: 'text or null',
  badgeIcon: 'text or null',
} as const;

/** The signed-in user. */
export type User = PublicUser & {
  readonly email: string;
  readonly emailVerified: boolean;
  readonly status: ChosenStatus;
  /** The user's role in the installation. `Owner` can open the admin console. */
  readonly role: string;
};

export type TokenSet = {
  readonly accessToken: string;
  readonly refreshToken: string;
  readonly accessTokenExpiresAt: string;
};

export type SessionAnswer = TokenSet & { readonly user: User; readonly trustedDeviceToken?: string };
type MfaAnswer = { readonly mfaRequired: true; readonly challengeToken: string };
export type ApprovalAnswer = { readonly awaitingApproval: true; readonly requestToken: string };
export type GoogleInviteAnswer = {
  readonly needsInvite: true;
  readonly email: string;
  readonly suggestedUserName: string;
  readonly displayName: string;
};

/** The response to a sign-in. Check which key is present to find out which kind it is. */
export type AuthResult = SessionAnswer | MfaAnswer | ApprovalAnswer;

/** The details that a new user enters. Optional ones are empty if they weren't filled in. */
export type Registration = {
  readonly inviteCode: string;
  readonly userName: string;
  readonly password: string;
  readonly displayName: string;
  readonly email: string;
  /** Why the person wants to join. */
  readonly note: string;
  /** A honeypot: people never see this field, and only bots fill it in. */
  readonly website: string;
};

type GoogleRegistration = Pick<Registration, 'inviteCode' | 'userName' | 'displayName'>;

type Message = { readonly message: string };

export const sessionEndpoints = {
  register: post(
    '/api/auth/register',
    ({ inviteCode, userName, password, displayName, email, note, website }: Registration) => ({
      body: {
        inviteCode: inviteCode || null,
        userName,
        password,
        // Empty fields are left out.
        displayName: displayName || undefined,
        email: email || undefined,
        note: note || undefined,
        website: website || undefined,
      },
    }),
  ).answers<{ readonly pendingToken: string; readonly email: string }>(),
  verifyRegistration: post('/api/auth/verify-registration', (token: string, code: string) => ({
    body: { token, code },
  })).answers<SessionAnswer | ApprovalAnswer>(),
  redeemInvite: post('/api/auth/redeem-invite', (token: string, inviteCode: string) => ({
    body: { token, inviteCode },
  })).answers<SessionAnswer>(),
  resendRegistration: post('/api/auth/resend-registration', (token: string) => ({
    body: { token },
  })).answers<Message>(),
  login: post('/api/auth/login', (userName: string, password: string, trustedDeviceToken: string | null) => ({
    body: { userName, password, trustedDeviceToken },
  })).answers<AuthResult>(),
  completeMfaLogin: post(
    '/api/auth/mfa/verify',
    (challengeToken: string, code: string, trustDevice: boolean) => ({
      body: { challengeToken, code, trustDevice },
    }),
  ).answers<SessionAnswer>(),
  googleConfig: get('/api/auth/google/config').answers<{ readonly enabled: boolean }>(),
  googleComplete: post(
    '/api/auth/google/complete',
    (state: string, code: string, trustedDeviceToken: string | null) => ({
      body: { state, code, trustedDeviceToken },
    }),
  ).answers<AuthResult | GoogleInviteAnswer>(),
  googleSignup: post(
    '/api/auth/google/signup',
    (state: string, { inviteCode, userName, displayName }: GoogleRegistration) => ({
      body: { state, inviteCode, userName, displayName: displayName || undefined },
    }),
  ).answers<SessionAnswer>(),
  refresh: post('/api/auth/refresh', (refreshToken: string) => ({
    body: { refreshToken },
  })).answers<TokenSet>(),
  logout: post('/api/auth/logout', (refreshToken: string) => ({ body: { refreshToken } })),
  forgotPassword: post('/api/auth/forgot', (userName: string) => ({ body: { userName } })).answers<Message>(),
  resetWithOtp: post('/api/auth/reset-otp', (userName: string, code: string, newPassword: string) => ({
    body: { userName, code, newPassword },
  })),
};
