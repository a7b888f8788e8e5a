import type { ActivitySharing, PlayedGame } from '#contract/people/activity.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { OwnProfileExtras, StickyNote } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import type { Tries } from './tries.ts';

export type Account = {
  readonly id: string;
  profile: User;
  passwordHash: string;
  secondFactor: SecondFactor | null;
  createdAt: string;
  lastSignInAt: string | null;
  /** When the last client closed. */
  lastSeenAt: string | null;
  /** Nobody signs in with a disabled account. */
  isDisabled: boolean;
  invitedById: string | null;
  /** What came with a request for access. */
  request: { readonly note: string; readonly ip: string } | null;
  /** At the admin console. */
  readonly unlocks: Tries;
  /** False while a request for access waits for the owner of the installation or for an invite. */
  admitted: boolean;
  /** Channel or conversation id → the newest message that the person has read there. */
  readonly readUpTo: Map<string, number>;
  /** Ids of muted channels and conversations. */
  muted: ReadonlySet<string>;
  readonly friends: Set<string>;
  /** Who asked this person to be friends and was not answered yet. */
  readonly requestedBy: Set<string>;
  readonly blocked: Set<string>;
  /** Who sees what this person plays and hears. */
  sharing: ActivitySharing;
  /** Game → how long and when it was played. */
  readonly played: Map<string, Omit<PlayedGame, 'game'>>;
  /** When this person last changed their den. */
  redecoratedAt?: string;
  character: CharacterAppearance | null;
  extras: OwnProfileExtras;
  /** What friends left on the profile. */
  readonly notes: StickyNote[];
  /** Ids of saved messages, the newest last. */
  readonly saved: Set<number>;
  /** `<server id>:<store>` for each kind of free game that this person wants to hear of. */
  readonly storeAlerts: Set<string>;
};

/** Whether one of the two has blocked the other: then neither reaches the other. */
export const isBlockBetween = (one: Account, other: Account): boolean =>
  one.blocked.has(other.id) || other.blocked.has(one.id);

export type SecondFactor = {
  readonly key: Uint8Array;
  /** False until a first code has shown that the person's app has the key. */
  isOn: boolean;
  /** Each works once. */
  recoveryCodes: Set<string>;
  /** The time step of the newest code that was used. */
  usedStep: number;
  readonly tries: Tries;
};
