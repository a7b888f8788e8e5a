/*
 * Connects the themes with the functions that build their rooms, and reduces a room's theme to one
 * that the scene can show. The `Record` type makes the compiler demand a builder for each scene
 * theme except the two excluded ones.
 */
import type { Group, Scene } from 'three';
import type { RoomTheme } from '#contract/places/servers.ts';
import { isKeyOf } from '#rules/keys.ts';
import { buildCampfireRoom } from '../../themes/campfire/campfireRoom.ts';
import { buildCinemaRoom } from '../../themes/cinema/cinemaRoom.ts';
import { buildGameRoom } from '../../themes/gameRoom/gameRoom.ts';
import type { BuiltRoom } from '../../themes/kit/builtRoom.ts';
import { buildLoungeRoom } from '../../themes/lounge/loungeRoom.ts';
import type { ServerPictures } from '../../themes/lounge/serverPictures.ts';
import { buildNightLoungeRoom } from '../../themes/nightLounge/nightLoungeRoom.ts';
import type { SceneTheme } from './sceneTheme.ts';

type BuildRoom = (scene: Scene, colliders: Group, server?: ServerPictures) => BuiltRoom;

/** Dens aren't listed, because they have their own builder. */
export const ROOM_BUILDERS: Readonly<Record<Exclude<SceneTheme, 'Den' | 'Plain'>, BuildRoom>> = {
  Lounge: buildLoungeRoom,
  NightLounge: buildNightLoungeRoom,
  GameRoom: buildGameRoom,
  Campfire: buildCampfireRoom,
  Cinema: buildCinemaRoom,
};

export function getSceneTheme(theme: RoomTheme): SceneTheme {
  // Without this line, `None` would end up as `Plain`, because it has no builder.
  if (theme === 'None') return 'Lounge';
  // `Den` needs its own check, as it isn't a key of the builders.
  return theme === 'Den' || isKeyOf(ROOM_BUILDERS, theme) ? theme : 'Plain';
}
