import { flushSync } from 'react-dom';
import { create } from 'zustand';
import { incomingRequests } from '#core/messages/waiting.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useFriends } from '#core/people/friends.ts';
import { openSection } from '../sections.ts';

export type FriendFilter = 'all' | 'online' | 'pending';

/** Which friends the friends page shows. */
export const useFriendFilter = create<{ readonly filter: FriendFilter }>()(() => ({ filter: 'all' }));

// Whoever follows a friend request finds it.
useNavigation.subscribe((now, before) => {
  if (now.requestNavigation > before.requestNavigation) useFriendFilter.setState({ filter: 'pending' });
});

/** Each visit to the home view begins with all friends, or with the requests that wait. Gives the function that ends it. */
export function beginFilterAnew(): () => void {
  if (incomingRequests(useFriends.getState()) > 0) useFriendFilter.setState({ filter: 'pending' });
  return () => useFriendFilter.setState({ filter: 'all' });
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
