import { type Group, RepeatWrapping, Vector3 } from 'three';
import { addSheet } from '#rooms/themes/kit/sheets.ts';
import type { Triple } from '#scene/pieces.ts';
import { paintWall, WALL_STYLE_SCALES } from '../surfaces/paintWall.ts';
import type { DenSite } from './site.ts';

type Piece = {
  readonly size: readonly [width: number, height: number];
  readonly at: Triple;
  /** The rotation about y. Without one, the piece faces +z. */
  readonly turn?: number;
  readonly parent?: Group;
};

/** Creates the wallpaper of a den. The pattern continues from piece to piece, even around windows. */
export function createWallpaper({ den, kit, tools }: DenSite) {
  const style = den.wallStyle ?? 'wallpaper';
  const [across, up] = WALL_STYLE_SCALES[style] ?? WALL_STYLE_SCALES.wallpaper;
  const map = tools.painted(`wall ${style} ${den.wall}`, [256, 256], context =>
    paintWall(style, context, den.wall, kit.random),
  );
  map.wrapS = map.wrapT = RepeatWrapping;
  map.anisotropy = 8;
  const material = kit.surface({ map, roughness: style === 'tiles' ? 0.35 : 0.9 });

  return {
    /** Brick, tiles and boards reach down to the floor. Other walls have panels in their lower part. */
    hasPanels: style !== 'brick' && style !== 'tiles' && style !== 'panels',
    hang({ size, at, turn = 0, parent }: Piece): void {
      const sheet = addSheet(kit, { size, material, at, turn: [0, turn, 0], ...(parent && { parent }) });
      sheet.updateWorldMatrix(true, false);
      const right = new Vector3().setFromMatrixColumn(sheet.matrixWorld, 0);
      const point = new Vector3();
      const places = sheet.geometry.getAttribute('position');
      const uvs = sheet.geometry.getAttribute('uv');
      for (let corner = 0; corner < places.count; corner++) {
        point.fromBufferAttribute(places, corner).applyMatrix4(sheet.matrixWorld);
        uvs.setXY(corner, point.dot(right) / across, point.y / up);
      }
    },
  };
}

export type Wallpaper = ReturnType<typeof createWallpaper>;
