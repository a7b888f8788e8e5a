import type { RoomTheme } from '#contract/places/servers.ts';

/** Why the button to a voice channel's 3D room is there, and whether it can be pressed. */
export function roomEntry(
  theme: RoomTheme,
  isHere: boolean,
): { readonly tip: string; readonly isOpen: boolean } {
  if (!isHere) return { tip: 'Join this voice channel to enter its 3D room', isOpen: false };
  if (theme === 'None') {
    return { tip: 'A server manager can enable a 3D room theme in Server Settings', isOpen: false };
  }
  return { tip: `Enter the ${theme === 'GameRoom' ? 'Game Room' : theme}`, isOpen: true };
}
