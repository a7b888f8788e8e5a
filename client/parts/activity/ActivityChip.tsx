import { lazyComponent } from '#core/lazyComponent.ts';
import { useActivitySharing } from '#core/people/activitySharing.ts';

const ActivityDock = lazyComponent(() => import('./ActivityDock.tsx'));

/** What the user does on this device and who sees it, at the foot of a side column; nothing while they do nothing. */
export const ActivityChip = () =>
  useActivitySharing(({ game, spotify }) => game !== null || spotify !== null) && <ActivityDock />;
