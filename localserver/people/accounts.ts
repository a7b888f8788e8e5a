import type { ActivitySharing, PlayedGame } from '#contract/people/activity.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { OwnProfileExtras, StickyNote } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import type { WrongAttempts } from './wrongAttempts.ts';

export type Account = {
  readonly id: string;
  profile: User;
  passwordHash: string;
  secondFactor: SecondFactor | null;
  createdAt: string;
  lastSignInAt: string | null;
  /** When one of the person's clients last disconnected. */
  lastSeenAt: string | null;
  isDisabled: boolean;
  invitedById: string | null;
  /** Details of a request for access. */
  request: { readonly note: string; readonly ip: string } | null;
  /** Failed attempts to unlock the admin console. */
  readonly wrongUnlocks: WrongAttempts;
  /** False while the person is waiting for the installation's owner to let them in, or for an invite. */
  admitted: boolean;
  /** Channel or conversation id → the newest message that the person has read there. */
  readonly readUpTo: Map<string, number>;
  /** Channel or conversation id → when the person last read there. */
  readonly readAt: Map<string, string>;
  /** Ids of muted channels and conversations. */
  muted: ReadonlySet<string>;
  readonly friends: Set<string>;
  /** People whose friend requests this person hasn't answered yet. */
  readonly requestedBy: Set<string>;
  readonly blocked: Set<string>;
  /** People who can see this person's games and music. */
  sharing: ActivitySharing;
  /** Game → how long this person has played it, and when they last did. */
  readonly played: Map<string, Omit<PlayedGame, 'game'>>;
  redecoratedAt?: string;
  character: CharacterAppearance | null;
  extras: OwnProfileExtras;
  /** Notes that friends left on the profile. */
  readonly notes: StickyNote[];
  /** Ids of saved messages, newest last. */
  readonly saved: Set<number>;
  /** `<server id>:<store>` for each kind of free game that this person wants to be notified about. */
  readonly storeAlerts: Set<string>;
};

/** True if either person has blocked the other. Then neither can contact the other. */
export const isBlockBetween = (one: Account, other: Account): boolean =>
  one.blocked.has(other.id) || other.blocked.has(one.id);

export type SecondFactor = {
  readonly key: Uint8Array;
  /** False until the person has entered a first code, which proves that their app has the key. */
  isOn: boolean;
  /** Each code works once. */
  recoveryCodes: Set<string>;
  /** Time step of the newest code that was used. */
  usedStep: number;
  readonly wrongAttempts: WrongAttempts;
};
