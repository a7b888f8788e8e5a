import { reloadWhileMissing } from '../asking/sharedData.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { useAuth } from './auth.ts';

/**
 * Keeps the user's own name, status and presence as their other devices have set them. Gives the function that ends it.
 */
export function followUser(): () => void {
  const { refreshUser, isUserOld } = useAuth.getState();
  const refresh = () => void refreshUser();
  /** The users in these lists have chosen that presence, or are away. */
  const follow = () => {
    let wasIn = false;
    return (userIds: readonly string[]) => {
      const isIn = userIds.includes(useAuth.getState().user?.id ?? '');
      if (isIn !== wasIn) refresh();
      wasIn = isIn;
    };
  };
  return combineStops([
    subscribeHubEvents({ DirectoryChanged: refresh, DndChanged: follow(), AwayChanged: follow() }),
    subscribeMissed(cause => cause !== 'start' && refresh()),
    reloadWhileMissing(isUserOld, refreshUser),
  ]);
}
