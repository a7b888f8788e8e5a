import type { RoomTheme } from '#contract/places/servers.ts';
import { isKeyOf } from '#rules/den/values.ts';

/** What a voice channel's 3D room is called; a channel without one has no name for it. */
export const ROOM_THEME_LABELS: Readonly<Record<RoomTheme, string | undefined>> = {
  None: undefined,
  Lounge: 'Lounge',
  NightLounge: 'Night Lounge',
  Campfire: 'Campfire',
  GameRoom: 'Game Room',
  Cinema: 'Cinema',
  Den: 'Den',
};

/** The theme as it is named and drawn. One that only newer versions know stands there as the lounge. */
export const shownTheme = (theme: RoomTheme): RoomTheme =>
  isKeyOf(ROOM_THEME_LABELS, theme) ? theme : 'Lounge';

/** The rooms that a voice channel can have, in the order in which they are offered. */
export const ROOM_THEMES = (
  ['Lounge', 'NightLounge', 'GameRoom', 'Campfire', 'Cinema'] satisfies readonly RoomTheme[]
).map(value => ({ value, text: ROOM_THEME_LABELS[value] ?? value }));

export const ROOM_THEME_ICONS: Readonly<Record<RoomTheme, string>> = {
  None: '🎙️',
  Lounge: '🛋️',
  NightLounge: '🌙',
  Campfire: '🔥',
  GameRoom: '🎲',
  Cinema: '🎬',
  Den: '🏡',
};
