import { flushSync } from 'react-dom';
import { create } from 'zustand';
import { together } from '#core/listeners.ts';
import { incomingRequests } from '#core/messages/waiting.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { friendRequests } from '#core/people/friends.ts';
import { openSection } from '../sections.ts';

export type FriendFilter = 'all' | 'online' | 'pending';

type Shown = {
  readonly filter: FriendFilter;
  /** By the user, not by a request that waited. */
  readonly isChosen: boolean;
};

/** Which friends the friends page shows. */
export const useFriendFilter = create<Shown>()(() => ({ filter: 'all', isChosen: false }));

export const showRequests = () => useFriendFilter.setState({ filter: 'pending', isChosen: false });

// Following a friend request leads to the list of requests.
useNavigation.subscribe((now, before) => {
  if (now.requestNavigation > before.requestNavigation) showRequests();
});

/** Each visit to the home view begins with all friends, or with the requests that wait. Gives the function that ends it. */
export function beginFilterAnew(): () => void {
  if (incomingRequests() > 0) showRequests();
  const showAll = () => useFriendFilter.setState({ filter: 'all' });
  let waiting = incomingRequests();
  const stop = friendRequests.store.subscribe(() => {
    const areAnswered = waiting > 0 && incomingRequests() === 0;
    waiting = incomingRequests();
    if (areAnswered && !useFriendFilter.getState().isChosen) showAll();
  });
  return together([stop, showAll]);
}

/** While the friends page is there. */
let nameField: HTMLInputElement | null = null;
let isNameAsked = false;

function askForName(): void {
  // The page may still be loading.
  isNameAsked = nameField === null;
  nameField?.focus();
}

/** Belongs to the field for a username. */
export function addFriendField(field: HTMLInputElement | null): void {
  nameField = field;
  if (isNameAsked) askForName();
}

/** Opens the friends page with the cursor in the field for a username. */
export function addFriend(): void {
  // At once: phones bring up the keyboard only for a focus that is part of the tap.
  flushSync(() => {
    useFriendFilter.setState({ filter: 'all' });
    openSection('friends');
  });
  askForName();
}
