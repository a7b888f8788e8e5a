import { type Group, Mesh, MeshBasicMaterial } from 'three';
import type { SceneTheme } from '../../client/rooms/scene/surroundings/sceneTheme.ts';
import { createIdlePicture } from '../../client/rooms/scene/television/idlePicture.ts';
import { createTvSet } from '../../client/rooms/scene/television/tvSet.ts';
import type { DenLayout } from '../../contract/places/denLayout.ts';

/** A room's television while nobody is watching. In a den, it hangs where the den's layout puts it. */
export function idleTelevision(theme: SceneTheme, den?: DenLayout): Group {
  const tv = createTvSet(theme);
  if (den) tv.hang(den);
  const picture = createIdlePicture(theme);
  picture.update();
  const screen = new Mesh(
    tv.sheet,
    new MeshBasicMaterial({ map: picture.texture, toneMapped: false, fog: false }),
  );
  screen.position.z = tv.screen.depth;
  return tv.group.add(screen);
}
