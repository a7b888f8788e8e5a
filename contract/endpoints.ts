import { channelTableEndpoints } from './chat/channelTables.ts';
import { directEndpoints } from './chat/direct.ts';
import { mediaEndpoints } from './chat/media.ts';
import { messageEndpoints } from './chat/messages.ts';
import { announcementEndpoints } from './installation/announcement.ts';
import { reportEndpoints } from './installation/reports.ts';
import { suggestionEndpoints } from './installation/suggestions.ts';
import { accountEndpoints } from './people/account.ts';
import { activityEndpoints } from './people/activity.ts';
import { characterEndpoints } from './people/character.ts';
import { friendEndpoints } from './people/friends.ts';
import { profileEndpoints } from './people/profiles.ts';
import { sessionEndpoints } from './people/session.ts';
import { botEndpoints } from './places/bots.ts';
import { eventEndpoints } from './places/events.ts';
import { moderationEndpoints, roleEndpoints } from './places/roles.ts';
import { channelEndpoints, serverEndpoints } from './places/servers.ts';
import { callEndpoints } from './voice/calls.ts';

/**
 * The REST endpoints that the client needs from the start. `api` has a method for each of them. Screens that load later
 * bring their own tables, and `allEndpoints.ts` combines all of them for the server.
 */
export const endpoints = {
  ...sessionEndpoints,
  ...accountEndpoints,
  ...activityEndpoints,
  ...characterEndpoints,
  ...friendEndpoints,
  ...profileEndpoints,
  ...serverEndpoints,
  ...channelEndpoints,
  ...roleEndpoints,
  ...moderationEndpoints,
  ...eventEndpoints,
  ...botEndpoints,
  ...messageEndpoints,
  ...channelTableEndpoints,
  ...directEndpoints,
  ...callEndpoints,
  ...mediaEndpoints,
  ...announcementEndpoints,
  ...reportEndpoints,
  ...suggestionEndpoints,
};
