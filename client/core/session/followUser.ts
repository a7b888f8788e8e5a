import { subscribeMissed } from '../hub/missed.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { useAuth } from './auth.ts';

/** Keeps the user's name, status and presence up to date with their other devices. Returns a function that stops it. */
export function followUser(): () => void {
  const refresh = () => void useAuth.getState().refreshUser();
  /**
   * Handles an event that lists everyone with "Do not disturb", or everyone who is away. Reloads the user's record when
   * they enter or leave the list.
   */
  const createListHandler = () => {
    let wasIn = false;
    return (userIds: readonly string[]) => {
      const isIn = userIds.includes(useAuth.getState().user?.id ?? '');
      if (isIn !== wasIn) refresh();
      wasIn = isIn;
    };
  };
  return combineStops([
    subscribeHubEvents({
      DirectoryChanged: refresh,
      DndChanged: createListHandler(),
      AwayChanged: createListHandler(),
    }),
    subscribeMissed(cause => cause !== 'start' && refresh()),
  ]);
}
