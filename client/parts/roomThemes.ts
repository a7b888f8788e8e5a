import type { RoomTheme } from '#contract/places/servers.ts';
import { entriesOf, isKeyOf } from '#rules/keys.ts';

/** The rooms that a voice channel can have, in the order in which they are offered. */
const OFFERED: Readonly<Record<Exclude<RoomTheme, 'None' | 'Den'>, string>> = {
  Lounge: 'Lounge',
  NightLounge: 'Night Lounge',
  GameRoom: 'Game Room',
  Campfire: 'Campfire',
  Cinema: 'Cinema',
};
export const ROOM_THEMES = entriesOf(OFFERED).map(([value, text]) => ({ value, text }));

/** What a voice channel's 3D room is called; a channel without one has no name for it. */
export const ROOM_THEME_LABELS: Readonly<Record<RoomTheme, string | undefined>> = {
  None: undefined,
  ...OFFERED,
  Den: 'Den',
};

/** The theme as it is named and drawn. One that only newer versions know stands there as the lounge. */
export const shownTheme = (theme: RoomTheme): RoomTheme =>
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
