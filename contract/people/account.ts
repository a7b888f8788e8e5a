import { type ChannelMessage, MESSAGE } from '../chat/messages.ts';
import { del, get, patch, post, put } from '../endpoint.ts';
import { mapOf, TEXTS } from '../model.ts';
import { PERSON, type User } from './session.ts';

/** The changed fields. An empty text clears a field. */
export type ProfileUpdate = Partial<
  Pick<User, 'displayName' | 'email' | 'accentColor'> &
    Record<
      'avatarUrl' | 'bannerUrl' | 'nameplateUrl' | 'customStatus' | 'badgeText' | 'badgeIcon' | 'badgeColor',
      string
    >
>;

type MfaState = { readonly enabled: boolean; readonly recoveryCodesRemaining: number };

/** The link for the authenticator app, and the key for people who type it in by hand. */
export type MfaSetup = { readonly otpauthUri: string; readonly secret: string };

type MfaRecoveryCodes = { readonly recoveryCodes: readonly string[] };

export type PushPlatform = 'web' | 'android';

type PushTestResult = {
  readonly sent: number;
  readonly subscriptions: number;
  readonly error: string | null;
};

/** Number of unread messages by channel id and by conversation id. Channels and conversations without any are missing. */
type UnreadCounts = {
  readonly channels: Readonly<Record<string, number>>;
  readonly conversations: Readonly<Record<string, number>>;
};

export type Reminder = { readonly id: string; readonly remindAt: string; readonly message: ChannelMessage };

export type ScheduledTarget = { readonly channelId: string } | { readonly conversationId: string };

export type ScheduledMessage = ScheduledTarget & {
  readonly id: string;
  readonly content: string;
  readonly sendAt: string;
  /** True if the message could not be posted when it was due. It stays in the list until its author removes it. */
  readonly failed?: true;
};

const withCode = (code: string) => ({ body: { code } });
const messagePath = (messageId: number) => ({ path: { messageId } });

export const accountEndpoints = {
  me: get('/api/me').answers<User>(PERSON),
  updateProfile: patch('/api/me', (changes: ProfileUpdate) => ({ body: changes })).answers<User>(PERSON),
  sendVerification: post('/api/me/send-verification'),
  verifyEmail: post('/api/me/verify-email', withCode),
  /** Sends a code to the new address. The address is used once the code has been confirmed. */
  requestEmailChange: post('/api/me/email-change', (email: string) => ({ body: { email } })),
  confirmEmailChange: post('/api/me/email-change/confirm', withCode).answers<User>(PERSON),
  changePassword: post('/api/me/password', (currentPassword: string, newPassword: string) => ({
    body: { currentPassword, newPassword },
  })),

  getMfaSettings: get('/api/me/mfa').answers<MfaState>(),
  beginMfaSetup: post('/api/me/mfa/setup').answers<MfaSetup>(),
  completeMfaSetup: post('/api/me/mfa/setup/verify', withCode).answers<MfaRecoveryCodes>(),
  regenerateMfaRecoveryCodes: post('/api/me/mfa/recovery-codes', withCode).answers<MfaRecoveryCodes>(),
  disableMfa: post('/api/me/mfa/disable', withCode),

  webPushKey: get('/api/me/web-push-key').answers<{ readonly publicKey: string }>(),
  registerPushToken: post('/api/me/push-tokens', (token: string, platform: PushPlatform) => ({
    body: { token, platform },
  })),
  removePushToken: del('/api/me/push-tokens', (token: string) => ({ body: { token } })),
  sendPushTest: post('/api/me/push-test').answers<PushTestResult>(),

  /** The ids of muted channels and conversations. */
  muted: get('/api/me/muted').answers<readonly string[]>(TEXTS),
  setMuted: put('/api/me/muted', (ids: readonly string[]) => ({ body: { ids } })),
  getUnread: get('/api/me/unread').answers<UnreadCounts>({
    channels: mapOf('number'),
    conversations: mapOf('number'),
  }),

  savedMessages: get('/api/me/saved').answers<readonly ChannelMessage[]>([MESSAGE]),
  saveMessage: put('/api/me/saved/{messageId}', messagePath),
  unsaveMessage: del('/api/me/saved/{messageId}', messagePath),
  reminders: get('/api/me/reminders').answers<readonly Reminder[]>([
    { id: 'id', remindAt: 'time', message: MESSAGE },
  ]),
  addReminder: post('/api/me/reminders', (messageId: number, minutes: number) => ({
    body: { messageId, minutes },
  })),
  deleteReminder: del('/api/me/reminders/{reminderId}', (reminderId: string) => ({ path: { reminderId } })),

  /** Without a target, returns all messages that the user has scheduled, if the server supports it. */
  scheduled: get('/api/me/scheduled', (target?: ScheduledTarget) => ({ query: target })).answers<
    readonly ScheduledMessage[]
  >([{ id: 'id', content: 'text', sendAt: 'time' }]),
  schedule: post('/api/me/scheduled', (target: ScheduledTarget, content: string, sendAt: string) => ({
    body: { ...target, content, sendAt },
  })),
  unschedule: del('/api/me/scheduled/{scheduledId}', (scheduledId: string) => ({ path: { scheduledId } })),
  editScheduled: patch('/api/me/scheduled/{scheduledId}', (scheduledId: string, content: string) => ({
    path: { scheduledId },
    body: { content },
  })),
};

export type AccountHubEvents = {
  ScheduledSent: [];
  ScheduledFailed: [];
};
