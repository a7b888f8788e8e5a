import type { RoomTheme } from '#contract/places/servers.ts';

/** What the scene shows: one of the built rooms, or a plain one in place of a theme that this client does not know. */
export type SceneTheme = Exclude<RoomTheme, 'None'> | 'Plain';
