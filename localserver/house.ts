import type { User } from '../contract/people/session.ts';
import type { ServerRole } from '../contract/places/roles.ts';
import type { Channel, ChannelCategory, Server } from '../contract/places/servers.ts';
import { Hub } from './hub.ts';
import { Outbox } from './outbox.ts';
import type { SignInState } from './people/sessions.ts';
import { newSignInState } from './people/sessions.ts';
import type { StoredMessage } from './talk/store.ts';

export type Account = {
  user: User;
  passwordHash: string;
  /** False while a request for access waits for the owner of the installation or for an invite. */
  admitted: boolean;
  /** Channel or conversation id → the newest message that the person has read there. */
  readonly readUpTo: Map<string, number>;
};

export type StoredRole = Omit<ServerRole, 'memberCount'>;

export type StoredServer = {
  info: Omit<Server, 'role'>;
  readonly roles: Map<string, StoredRole>;
  readonly members: Map<string, Member>;
  readonly channels: Map<string, Channel>;
  readonly categories: Map<string, ChannelCategory>;
  readonly inviteCodes: Set<string>;
};

export type Member = { readonly roleIds: Set<string> };

export type Conversation = {
  readonly id: string;
  readonly people: readonly [string, string];
  backgroundUrl: string | null;
};

/** Everything that one running server knows. It is gone when the process ends. */
export class House {
  readonly accounts = new Map<string, Account>();
  readonly signIn: SignInState = newSignInState();
  readonly servers = new Map<string, StoredServer>();
  readonly conversations = new Map<string, Conversation>();
  /** Channel or conversation id → its messages, oldest first. */
  readonly messages = new Map<string, StoredMessage[]>();
  readonly hub = new Hub();
  readonly outbox = new Outbox();
  readonly messageById = new Map<number, StoredMessage>();
  newestMessageId = 0;
}
