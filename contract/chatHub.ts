import type { ChannelTableHubEvents } from './chat/channelTables.ts';
import type { DirectHubEvents, DirectHubMethods } from './chat/direct.ts';
import type { MessageHubEvents, MessageHubMethods } from './chat/messages.ts';
import type { AnnouncementHubEvents } from './installation/announcement.ts';
import type { SuggestionHubEvents } from './installation/suggestions.ts';
import type { WatchHubEvents, WatchHubMethods } from './library/watch.ts';
import type { AccountHubEvents } from './people/account.ts';
import type { ActivityHubEvents, ActivityHubMethods } from './people/activity.ts';
import type { CharacterHubEvents } from './people/character.ts';
import type { FriendHubEvents } from './people/friends.ts';
import type { PresenceHubEvents, PresenceHubMethods } from './people/presence.ts';
import type { DenHubEvents, DenHubMethods } from './places/dens.ts';
import type { EventHubEvents } from './places/events.ts';
import type { ServerHubEvents } from './places/servers.ts';
import type { CallHubEvents, CallHubMethods, VoiceHubEvents, VoiceHubMethods } from './voice/calls.ts';
import type { MusicHubEvents, MusicHubMethods } from './voice/music.ts';

/** All methods that clients can call on `/hubs/chat`. */
export type ChatHubMethods = PresenceHubMethods &
  ActivityHubMethods &
  MessageHubMethods &
  DirectHubMethods &
  CallHubMethods &
  VoiceHubMethods &
  MusicHubMethods &
  DenHubMethods &
  WatchHubMethods;

/** All events that `/hubs/chat` sends to clients. */
export type ChatHubEvents = AccountHubEvents &
  PresenceHubEvents &
  ActivityHubEvents &
  CharacterHubEvents &
  FriendHubEvents &
  ServerHubEvents &
  EventHubEvents &
  MessageHubEvents &
  ChannelTableHubEvents &
  DenHubEvents &
  WatchHubEvents &
  DirectHubEvents &
  CallHubEvents &
  VoiceHubEvents &
  MusicHubEvents &
  AnnouncementHubEvents &
  SuggestionHubEvents;
