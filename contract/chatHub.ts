import type { AnnouncementHubEvents } from './installation/announcement.ts';
import type { AccountHubEvents } from './people/account.ts';
import type { ActivityHubEvents, ActivityHubMethods } from './people/activity.ts';
import type { CharacterHubEvents } from './people/character.ts';
import type { FriendHubEvents } from './people/friends.ts';
import type { PresenceHubEvents, PresenceHubMethods } from './people/presence.ts';
import type { ServerHubEvents } from './places/servers.ts';
import type { DirectHubEvents, DirectHubMethods } from './talk/direct.ts';
import type { MessageHubEvents, MessageHubMethods } from './talk/messages.ts';

/** Everything the client may ask of `/hubs/chat`, with arguments in the order they are sent. */
export type ChatHubMethods = PresenceHubMethods & ActivityHubMethods & MessageHubMethods & DirectHubMethods;

/** Everything `/hubs/chat` tells the client, with what each event carries. */
export type ChatHubEvents = AccountHubEvents &
  PresenceHubEvents &
  ActivityHubEvents &
  CharacterHubEvents &
  FriendHubEvents &
  ServerHubEvents &
  MessageHubEvents &
  DirectHubEvents &
  AnnouncementHubEvents;
