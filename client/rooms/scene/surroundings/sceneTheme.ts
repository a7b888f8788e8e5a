import type { RoomTheme } from '#contract/places/servers.ts';

/** The room that the scene shows: one of the built rooms, or a plain one if only newer versions know the theme. */
export type SceneTheme = Exclude<RoomTheme, 'None'> | 'Plain';
