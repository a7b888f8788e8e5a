import { flushSync } from 'react-dom';
import { create } from 'zustand';
import { incomingRequests } from '#core/messages/waitingCounts.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openSection } from '../sections.ts';

export type FriendFilter = 'all' | 'online' | 'pending';

export const useFriendFilter = create<{ readonly filter: FriendFilter }>()(() => ({ filter: 'all' }));

export const showRequests = () => useFriendFilter.setState({ filter: 'pending' });

// A click on a notification about a friend request opens the list of requests.
useNavigation.subscribe((now, before) => {
  if (now.requestNavigation > before.requestNavigation) showRequests();
});

/** Selects the filter for a visit to the home view: waiting requests if there are any. Returns a function that ends the visit. */
export function resetFilterOnVisit(): () => void {
  if (incomingRequests() > 0) showRequests();
  return () => useFriendFilter.setState({ filter: 'all' });
}

/** The username field. Null while the friends page is closed. */
let nameField: HTMLInputElement | null = null;
let shouldFocusName = false;

function focusNameField(): void {
  // If the page is still loading, `addFriendField` focuses the field when it appears.
  shouldFocusName = nameField === null;
  nameField?.focus();
}

/** Pass this as the `ref` of the username field. */
export function addFriendField(field: HTMLInputElement | null): void {
  nameField = field;
  if (shouldFocusName) focusNameField();
}

/** Opens the friends page and focuses the username field. */
export function addFriend(): void {
  // Render immediately: phones only open the keyboard if the field gets the focus during the tap.
  flushSync(() => {
    useFriendFilter.setState({ filter: 'all' });
    openSection('friends');
  });
  focusNameField();
}
