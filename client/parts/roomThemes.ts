import type { RoomTheme } from '#contract/places/servers.ts';
import { getEntries, isKeyOf } from '#rules/keys.ts';

/** Rooms that a voice channel can have, in the order in which they are offered. */
const OFFERED: Readonly<Record<Exclude<RoomTheme, 'None' | 'Den'>, string>> = {
  Lounge: 'Lounge',
  NightLounge: 'Night Lounge',
  GameRoom: 'Game Room',
  Campfire: 'Campfire',
  Cinema: 'Cinema',
};
export const ROOM_THEMES = getEntries(OFFERED).map(([value, text]) => ({ value, text }));

/** Names of the 3D rooms. `None` stands for a voice channel without a room. */
export const ROOM_THEME_LABELS: Readonly<Record<RoomTheme, string | undefined>> = {
  None: undefined,
  ...OFFERED,
  Den: 'Den',
};

/** Returns the theme to show. Themes that only newer versions know are shown as the lounge. */
export const getKnownTheme = (theme: RoomTheme): RoomTheme =>
  isKeyOf(ROOM_THEME_LABELS, theme) ? theme : 'Lounge';

export const ROOM_THEME_ICONS: Readonly<Record<RoomTheme, string>> = {
  None: '🎙️',
  Lounge: '🛋️',
  NightLounge: '🌙',
  Campfire: '🔥',
  GameRoom: '🎲',
  Cinema: '🎬',
  Den: '🏡',
};
