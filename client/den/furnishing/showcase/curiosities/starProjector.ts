/*
 * Builds a small dome lamp that covers the ceiling above it with slowly turning stars. The builder
 * adds the base, dome and tiny holes to the item's group, then addSky hangs a dark patch, a
 * coloured glow and the star points just below the ceiling and returns the three objects that the
 * animator changes. Random values come from fixed or position-based seeds and the motion depends
 * on the time alone, so the same item gets the same sky.
 */
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  type Group,
  MathUtils,
  NormalBlending,
  PlaneGeometry,
  Points,
  PointsMaterial,
  SphereGeometry,
} from 'three';
import type { DenItem } from '#contract/places/denLayout.ts';
import { FACING_FRONT, LYING_ACROSS, type Part } from '#rooms/themes/kit/parts.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { lathe, type Profile } from '#scene/lathe.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import { hoop, puck } from '../shapes.ts';
import { place, type ShowcaseKit } from '../showcaseKit.ts';

const BASE: Profile = [
  [0, 0],
  [0.24, 0],
  [0.25, 0.015],
  [0.22, 0.05],
  [0.17, 0.09],
  [0, 0.09],
];
const STARS = 300;

/** Returns the positions of the small holes in the dome, which are the same on every projector. */
function holes() {
  const random = seededLcg(11);
  return Array.from({ length: 70 }, () => {
    // The angle from the top runs from 0.15 to 1.45 radians, short of the 1.57 at the rim, so the
    // holes stay clear of the brass hoop. The radius of 0.172 is slightly more than the dome's
    // 0.17, which keeps the dots from being buried.
    const [around, down] = [6.28 * random(), 0.15 + 1.3 * random()];
    const out = 0.172 * Math.sin(down);
    return place([out * Math.cos(around), 0.09 + 0.172 * Math.cos(down), out * Math.sin(around)]);
  });
}

function starField({ x, z }: DenItem, radius: number): BufferGeometry {
  // The seed depends on where the item stands: x = 1 and z = 2 give 7919 + 65 = 7984. Moving the
  // projector can therefore change its stars.
  const random = seededLcg(7919 + Math.round(31 * x + 17 * z));
  const places = new BufferAttribute(new Float32Array(3 * STARS), 3);
  const colors = new BufferAttribute(new Float32Array(3 * STARS), 3);
  for (let star = 0; star < STARS; star++) {
    // The square root spreads the stars evenly over the disc. Without it they would crowd around
    // the centre; with it, a random value of 0.25 already lands at half the radius.
    const away = radius * Math.sqrt(random());
    const angle = 2 * Math.PI * random();
    places.setXYZ(star, away * Math.cos(angle), -0.02 * random(), away * Math.sin(angle));
    const isWarm = random() > 0.7;
    const light = 0.55 + 0.45 * random();
    if (isWarm) colors.setXYZ(star, light, 0.85 * light, 0.6 * light);
    else colors.setXYZ(star, 0.8 * light, 0.9 * light, light);
  }
  return new BufferGeometry().setAttribute('position', places).setAttribute('color', colors);
}

export function starProjector(showcase: ShowcaseKit): PropBuilder {
  const { add, addGroup, animated, animators, brass, physical, softDot, track, unlit } = showcase;

  function addSky(group: Group, item: DenItem) {
    // The space left to the nearest wall, less a margin. With a half size of 4 and an item at x =
    // 2.5, z = -1 this is 1.35. The clamp then keeps the radius between 0.8 and 2.6.
    const room = denHalfSize(showcase.den) - 0.15 - Math.max(Math.abs(item.x), Math.abs(item.z));
    const radius = MathUtils.clamp(room, 0.8, 2.6);
    const sky = addGroup(group, [0, showcase.wallHeight - 0.03, 0]);
    const light = { map: softDot(), ...ADDED_LIGHT };
    const shine = track(new PointsMaterial({ ...light, size: 0.085, vertexColors: true, alphaTest: 0.01 }));
    const stars = new Points(track(starField(item, radius)), shine);
    // The points are drawn without a check of their bounds against the view, and the empty raycast
    // keeps them from catching pointer rays.
    stars.frustumCulled = false;
    stars.raycast = () => undefined;
    sky.add(stars);
    const nebula = unlit({ ...light, opacity: 0.5 });
    // Darkens the ceiling, because stars aren't visible on a bright one.
    const night = unlit({ ...light, color: '#070b26', blending: NormalBlending });
    const [dark, glow] = add(
      sky,
      (
        [
          [night, 3.2],
          [nebula, 2.1],
        ] as const
      ).map(
        ([material, width], layer): Part => [
          'shape',
          new PlaneGeometry(width * radius, width * radius),
          [0, -0.01 - 0.005 * layer, 0],
          material,
          { turn: FACING_FRONT },
        ],
      ),
    );
    // Gives the dark patch -3, the glow -2 and the stars -1. The patch must be drawn first, or it
    // would cover the light it's meant to bring out.
    for (const [layer, part] of [dark, glow, stars].entries()) if (part) part.renderOrder = layer - 3;
    showcase.ceilingDecor.push(animated(sky));
    return { stars, shine, nebula };
  }

  return (group, item, color) => {
    const metal = physical('#1c1f27', { metalness: 0.6, roughness: 0.35, envMapIntensity: 0.5 });
    const dome = physical('#2a3050', {
      metalness: 0.6,
      roughness: 0.2,
      clearcoat: 1,
      emissive: color,
      emissiveIntensity: 0.28,
      envMapIntensity: 0.5,
    });
    add(group, [
      ['shape', lathe(BASE), [0, 0, 0], metal],
      ['shape', new SphereGeometry(0.17, 40, 20, 0, 2 * Math.PI, 0, Math.PI / 2), [0, 0.09, 0], dome],
      ['shape', hoop(0.172, 0.005), [0, 0.09, 0], brass(), { turn: FACING_FRONT }],
      ...[0.5, 2.6].map(
        (angle): Part => [
          'shape',
          puck(0.018, 0.03, 16),
          [0.22 * Math.cos(angle), 0.045, 0.22 * Math.sin(angle)],
          brass(),
          { turn: LYING_ACROSS },
        ],
      ),
    ]);
    showcase.many(group, holes(), { shape: new SphereGeometry(0.004, 6, 4), material: unlit({}) });
    showcase.addHalos(group, { at: [0, 0.2, 0], size: 1.1, color, strength: 0.3 });

    const { stars, shine, nebula } = addSky(group, item);
    const hue = new Color(color).getHSL({ h: 0, s: 0, l: 0 }).h;
    animators.push(seconds => {
      // One turn takes about 180 seconds. The remainder keeps the angle small without a visible
      // jump, since a full turn looks the same as none.
      stars.rotation.y = (0.035 * seconds) % (2 * Math.PI);
      shine.opacity = 0.8 + 0.15 * Math.sin(1.7 * seconds);
      // The hue swings by 0.12 to either side of the item's own colour. It may leave the range 0
      // to 1, because setHSL wraps it.
      nebula.color.setHSL(hue + 0.12 * Math.sin(0.05 * seconds), 0.7, 0.5);
    });
  };
}
