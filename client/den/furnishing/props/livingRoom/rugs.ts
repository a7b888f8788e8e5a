/*
 * Builds a round and a rectangular rug, each a thin solid body with a painted picture laid just
 * above it. `weave` settles pattern, accent colour and thickness for both, and the builders use
 * the returned height to place body and picture. `ABOVE_PILE` separates the two, because they
 * would flicker in the same plane.
 */
import { CircleGeometry, PlaneGeometry, type Texture } from 'three';
import type { DenItem } from '#contract/places/denLayout.ts';
import { paintRug } from '#rooms/themes/kit/paintRug.ts';
import { rugAccentColor } from '#rules/den/furniture/rugAccentColor.ts';
import { RUG_PATTERNS } from '#rules/den/furniture/variants.ts';
import { isKeyOf } from '#rules/keys.ts';
import { ABOVE_PILE, PILE } from '../../floorLayers.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

/** Rugs. `floorLayers` decides which one lies on top. */
export const rugs: PropFamily = tools => {
  const { add, cachedGeometry, mesh, painted, surface } = tools;

  /** Paints a rug's pattern, and returns it with the rug's thickness. */
  function weave(
    { variant, accentColor }: DenItem,
    color: string,
    shape: 'round' | 'rect',
    size: readonly [number, number],
  ) {
    // An unknown or absent variant becomes `classic`, so the painter and the thickness below
    // always get a valid pattern.
    const pattern = isKeyOf(RUG_PATTERNS, variant) ? variant : 'classic';
    const accent = accentColor ?? rugAccentColor(color);
    // The name lists what sets one picture apart from another. If the painting comes to depend on
    // something new, add it here, or two different rugs could share a picture.
    const map = painted(`rug ${[shape, pattern, color, accent].join()}`, size, context =>
      paintRug(context, shape, ...size, pattern, color, accent, tools.random),
    );
    // Rugs are mostly seen at a shallow angle, where the pattern would blur without anisotropic
    // filtering.
    map.anisotropy = 8;
    return { map, pattern, height: pattern === 'shag' ? PILE.shag : PILE.flat };
  }
  // Uses an alpha test instead of transparency, so that light and shadows fall on a rug as they do on the floor.
  const woven = (map: Texture) => surface({ map, roughness: 1, alphaTest: 0.4 }, 0);

  return {
    rugRound(group, item, color) {
      const { map, height } = weave(item, color, 'round', [1024, 1024]);
      add(group, [['cylinder', [1.3, 1.3, height], [0, height / 2, 0], shade(color, 0.8)]]);
      // A circle is created upright, facing z. The rotation lays it flat, facing up, and belongs
      // inside the callback because it changes the geometry itself.
      const disc = cachedGeometry('round rug', () => new CircleGeometry(1.3, 72).rotateX(-Math.PI / 2));
      mesh(disc, woven(map), [0, height + ABOVE_PILE, 0], group);
    },
    rugRect(group, item, color) {
      const { map, pattern, height } = weave(item, color, 'rect', [1100, 667]);
      const corner = pattern === 'shag' ? 0.012 : 0;
      add(group, [['box', [3, height, 2], [0, height / 2, 0], shade(color, 0.8), { corner, soft: true }]]);
      // The sheet is 3.3 long on a body of 3, so 0.15 hangs over at either end, where the alpha
      // test cuts away the clear pixels. The canvas of 1100 by 667 has the same proportions as the
      // sheet; change them together.
      const sheet = cachedGeometry('rug', () => new PlaneGeometry(3.3, 2, 8, 6).rotateX(-Math.PI / 2));
      mesh(sheet, woven(map), [0, height + ABOVE_PILE, 0], group);
    },
  };
};
