import type { RoomTheme } from '#contract/places/servers.ts';

/** The themes that the scene can show. `Plain` is for themes that this version doesn't know. */
export type SceneTheme = Exclude<RoomTheme, 'None'> | 'Plain';
