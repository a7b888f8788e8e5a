import type { RoomTheme } from '#contract/places/servers.ts';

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

export const ROOM_THEME_ICONS: Readonly<Record<RoomTheme, string>> = {
  None: '🎙️',
  Lounge: '🛋️',
  NightLounge: '🌙',
  Campfire: '🔥',
  GameRoom: '🎲',
  Cinema: '🎬',
  Den: '🏡',
};
