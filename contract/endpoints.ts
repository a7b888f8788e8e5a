import { announcementEndpoints } from './installation/announcement.ts';
import { accountEndpoints } from './people/account.ts';
import { activityEndpoints } from './people/activity.ts';
import { characterEndpoints } from './people/character.ts';
import { friendEndpoints } from './people/friends.ts';
import { profileEndpoints } from './people/profiles.ts';
import { sessionEndpoints } from './people/session.ts';
import { moderationEndpoints, roleEndpoints } from './places/roles.ts';
import { channelEndpoints, serverEndpoints } from './places/servers.ts';
import { directEndpoints } from './talk/direct.ts';
import { messageEndpoints } from './talk/messages.ts';

/** Every REST endpoint of the server. The client's `api` has a method for each; the local server mounts them. */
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
  ...messageEndpoints,
  ...directEndpoints,
  ...announcementEndpoints,
};
