import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { create } from 'zustand';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openSection } from '../sections.ts';

export type FriendFilter = 'all' | 'online' | 'pending';

/** Which friends the friends page shows. */
export const useFriendFilter = create<{ readonly filter: FriendFilter }>()(() => ({ filter: 'all' }));

// Whoever follows a friend request finds it.
useNavigation.subscribe((now, before) => {
  if (now.requestNavigation > before.requestNavigation) useFriendFilter.setState({ filter: 'pending' });
});

/** The field for the username, while the friends page is there. */
export const addFriendField: RefObject<HTMLInputElement | null> = { current: null };

/** Opens the friends page with the cursor in the field for a username. */
export function addFriend(): void {
  // At once: phones bring up the keyboard only for a focus that is part of the tap.
  flushSync(() => {
    useFriendFilter.setState({ filter: 'all' });
    openSection('friends');
  });
  addFriendField.current?.focus();
}
