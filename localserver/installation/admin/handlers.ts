import type { adminEndpoints } from '#contract/installation/admin.ts';
import type { Handlers } from '../../web/handlers.ts';
import { activityHandlers } from './activity.ts';
import { blockHandlers } from './blocks.ts';
import { eventHandlers } from './events.ts';
import { fileHandlers } from './files.ts';
import { healthHandlers } from './health.ts';
import { inviteHandlers } from './invites.ts';
import { liveHandlers } from './live.ts';
import { overviewHandlers } from './overview.ts';
import { adminReportHandlers } from './reports.ts';
import { adminServerHandlers } from './servers.ts';
import { unlockingHandlers } from './unlocking.ts';
import { userHandlers } from './users.ts';

/** Requests of the admin console. `guardConsole` has already checked that they come from the installation's owner. */
export const adminHandlers: Handlers<typeof adminEndpoints> = {
  ...unlockingHandlers,
  ...overviewHandlers,
  ...liveHandlers,
  ...activityHandlers,
  ...eventHandlers,
  ...adminReportHandlers,
  ...userHandlers,
  ...adminServerHandlers,
  ...fileHandlers,
  ...inviteHandlers,
  ...blockHandlers,
  ...healthHandlers,
};
