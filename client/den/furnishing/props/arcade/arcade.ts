/*
 * Builds an arcade cabinet whose screen shows a game that plays itself. The variant picks the
 * game, and the game picks the title and two colours used for the painted art, the neon and the
 * halos, while the item's own colour goes to the body. Side panels cut from one outline hold the
 * boxes between them, and deck, screen and sign are tilted groups set into that outline. The
 * screen is repainted later, through a callback left in `tools.arcadeScreens`.
 */
import { ExtrudeGeometry, MeshPhysicalMaterial, NearestFilter, Shape } from 'three';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { arcadeGames } from '#rules/den/furniture/variants.ts';
import { isKeyOf } from '#rules/keys.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { type Art, paintDeck, paintMarquee, paintSideArt } from './arcadeArt.ts';
import { type ArcadeGame, paintGame, SCREEN_SIZE } from './paintGame.ts';

/**
 * The record needs an entry for each key of `arcadeGames`, so a new game doesn't compile until it
 * has colours here.
 */
const ARCADE_PALETTES: Readonly<Record<ArcadeGame, readonly [primary: string, secondary: string]>> = {
  galaxy: ['#3fd0ff', '#ff5fa3'],
  maze: ['#3f6bff', '#ffcf3f'],
  racer: ['#ff4f9a', '#ffb347'],
  blocks: ['#58f08c', '#9b7fd6'],
};

/** The outline of a cabinet seen from the side: distance towards the front, and height. */
const PROFILE = [
  [-0.4, 0],
  [0.3, 0],
  [0.3, 0.86],
  [0.44, 0.95],
  [0.44, 1],
  [0.2, 1.08],
  [0.08, 1.12],
  [-0.04, 1.6],
  [0.12, 1.64],
  [0.14, 1.95],
  [-0.4, 1.95],
] as const;
/**
 * Thickness of a side panel. The cabinet is 0.8 wide, which leaves 0.8 - 2 × 0.035 = 0.73 for the
 * parts in between. Changing it means changing their widths too.
 */
const PANEL = 0.035;
const DARK = '#14121a';
const BUTTONS = ['#ffcf3f', '#3fd0ff', '#ff5fa3'];

/**
 * Sloping parts follow `PROFILE`. From [0.3, 0.86] to [0.44, 0.95], for example, the centre is
 * [0.37, 0.905], the length 0.166 and the angle atan(0.09 / 0.14) = 0.571. If the outline changes,
 * these numbers must follow.
 */
const bodyParts = (color: string): readonly Part[] => [
  ['box', [0.73, 1.95, 0.03], [0, 0.975, -0.385], shade(color, 0.7)],
  ['box', [0.73, 0.03, 0.56], [0, 1.935, -0.12], shade(color, 0.7)],
  ['box', [0.73, 0.86, 0.03], [0, 0.43, 0.285], shade(color, 0.85)],
  ['box', [0.73, 0.02, 0.166], [0, 0.905, 0.37], shade(color, 0.8), { turn: [-0.571, 0, 0] }],
  ['box', [0.73, 0.05, 0.02], [0, 0.975, 0.43], DARK],
  ['box', [0.03, 0.04, 0.01], [0, 0.44, 0.315], DARK],
  ['box', [0.73, 0.02, 0.165], [0, 1.62, 0.04], DARK, { turn: [-0.245, 0, 0] }],
];

export const arcade: PropFamily = tools => ({
  arcade(group, { variant }, color) {
    const { add, addGroup, metal, neon, painted, surface, unlit } = tools;
    // An unknown or absent variant becomes `galaxy`.
    const game = isKeyOf(arcadeGames, variant) ? variant : 'galaxy';
    const [primary, secondary] = ARCADE_PALETTES[game];
    const art: Art = { title: arcadeGames[game].toUpperCase(), primary, secondary };

    // The shape depends on neither game nor colour, so one key is enough. The paintings below
    // differ by game and need it in their keys.
    const panel = tools.cachedGeometry('arcade side', () => {
      const outline = new Shape();
      // Only the first point has height 0 and lies behind the centre, so it alone starts the
      // outline.
      for (const [front, height] of PROFILE)
        if (height === 0 && front < 0) outline.moveTo(front, height);
        else outline.lineTo(front, height);
      outline.closePath();
      // The bevel adds 0.004 on both faces, so the depth is reduced by 0.008 to end up at exactly
      // `PANEL`.
      const body = { depth: PANEL - 0.008, bevelThickness: 0.004, bevelSize: 0.004, bevelSegments: 2 };
      // Extruded along z, then turned so that the profile points to the front.
      return new ExtrudeGeometry(outline, body).translate(0, 0, 0.004 - PANEL / 2).rotateY(-Math.PI / 2);
    });
    const sideArt = surface(
      {
        map: painted(`arcade side ${game}`, [320, 424], context => paintSideArt(context, art)),
        roughness: 0.55,
      },
      0,
    );
    add(group, [
      ...bodyParts(color),
      ...SIDES.flatMap((side): Part[] => [
        ['shape', panel, [side * (0.4 - PANEL / 2), 0, 0], color],
        ['plane', [0.5, 0.66], [side * 0.4045, 0.52, -0.06], sideArt, { turn: [0, (side * Math.PI) / 2, 0] }],
        ['box', [0.012, 0.86, 0.012], [side * 0.3825, 0.43, 0.308], neon(primary)],
        ['box', [0.03, 0.05, 0.006], [side * 0.06, 0.58, 0.315], neon('#ff8a2a')],
      ]),
      ['box', [0.26, 0.3, 0.012], [0, 0.52, 0.306], metal('#8d9299', 0.35), { corner: 0.005 }],
      ['box', [0.73, 0.12, 0.008], [0, 0.07, 0.303], metal('#3a3d42', 0.4)],
    ]);

    const deckArt = painted(`arcade deck ${game}`, [512, 176], context => paintDeck(context, art));
    // The tilt of 0.322 matches the outline between [0.44, 1] and [0.2, 1.08], so the deck slopes
    // down towards the player.
    add(addGroup(group, [0, 1.04, 0.32], [0.322, 0, 0]), [
      ['box', [0.73, 0.03, 0.255], [0, 0, 0], DARK],
      [
        'plane',
        [0.71, 0.245],
        [0, 0.016, 0],
        surface({ map: deckArt, roughness: 0.4 }, 0),
        { turn: [-Math.PI / 2, 0, 0] },
      ],
      ...[
        [-0.25, -0.15],
        [0.08, 0.18],
      ].flatMap(([stick = 0, buttons = 0]): Part[] => [
        ['cylinder', [0.024, 0.024, 0.008], [stick, 0.02, 0], DARK],
        ['cylinder', [0.005, 0.005, 0.06], [stick, 0.046, 0], metal('#c3c8cf')],
        ['ellipsoid', [0.02, 0.02, 0.02], [stick, 0.085, 0], '#d9342b'],
        ...BUTTONS.map((button, at): Part => {
          // The middle button sits 0.02 further back, so each player's three buttons form a
          // shallow arc.
          const place = [buttons + 0.05 * at, 0.022, at === 1 ? -0.02 : 0] as const;
          return ['cylinder', [0.015, 0.016, 0.014], place, button];
        }),
      ]),
    ]);

    // Not cached: each cabinet has a canvas of its own, which stays blank until the callback first
    // runs.
    const screen = tools.canvasTexture(SCREEN_SIZE, () => undefined);
    // Keeps the 128 × 96 pixels sharp-edged when enlarged.
    screen.magFilter = NearestFilter;
    const context = screen.image.getContext('2d');
    tools.arcadeScreens.push(frame => {
      if (context) paintGame(game, context, frame);
      // Without this, three.js wouldn't upload the newly painted canvas.
      screen.needsUpdate = true;
    });
    // Nearly invisible apart from reflections. It doesn't write depth, so it can't hide
    // transparent things drawn after it.
    const glass = tools.cachedMaterial(
      'arcade glass',
      () =>
        new MeshPhysicalMaterial({
          color: '#ffffff',
          transparent: true,
          opacity: 0.06,
          clearcoat: 1,
          envMap: tools.studio,
          envMapIntensity: 0.4,
          depthWrite: false,
        }),
    );
    // The box ends at 0.015, the picture lies at 0.017 and the glass at 0.022. The gaps keep the
    // surfaces from flickering through each other.
    add(addGroup(group, [0, 1.36, 0.02], [-0.245, 0, 0]), [
      ['box', [0.73, 0.5, 0.03], [0, 0, 0], DARK],
      ['plane', [0.56, 0.42], [0, 0, 0.017], unlit({ map: screen })],
      ['plane', [0.62, 0.46], [0, 0, 0.022], glass],
    ]);

    const sign = painted(`arcade sign ${game}`, [512, 176], context => paintMarquee(context, art));
    add(addGroup(group, [0, 1.795, 0.13], [-0.06, 0, 0]), [
      ['box', [0.73, 0.28, 0.03], [0, 0, 0], DARK],
      ['plane', [0.7, 0.24], [0, 0, 0.017], unlit({ map: sign })],
    ]);
    tools.addHalos(
      group,
      { at: [0, 1.8, 0.2], size: 1.8, color: secondary, strength: 0.22 },
      { at: [0, 1.36, 0.15], size: 1.4, color: primary, strength: 0.2 },
    );
  },
});
