import { Group, Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { type Context, withStops } from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';
import { createPlate } from './markShapes.ts';
import type { MeshCache } from './meshCache.ts';

const WIDTH = 1.36;
const DEPTH = 0.016;

/** Position of the light on the border in front of player 0. Player 1's is at the same distance on the other side. */
export type LampEdge = { readonly y: number; readonly z: number };

function paintGlow(paint: Context): void {
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0, 256, 0), [
    [0, 'rgba(255, 176, 118, 0)'],
    [0.18, 'rgba(255, 176, 118, 1)'],
    [0.82, 'rgba(255, 176, 118, 1)'],
    [1, 'rgba(255, 176, 118, 0)'],
  ]);
  paint.fillRect(0, 0, 256, 64);
  paint.globalCompositeOperation = 'destination-in';
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0, 0, 64), [
    [0, 'rgba(0, 0, 0, 0)'],
    [0.25, 'rgba(0, 0, 0, 0.25)'],
    [0.5, 'rgba(0, 0, 0, 1)'],
    [0.75, 'rgba(0, 0, 0, 0.25)'],
    [1, 'rgba(0, 0, 0, 0)'],
  ]);
  paint.fillRect(0, 0, 256, 64);
}

/**
 * Lights up the edge of the board in front of the player whose turn it is. The light gets shorter as their time runs out.
 */
export function createTurnLamp(cache: MeshCache, { y, z }: LampEdge) {
  const group = new Group();
  const bar = createPlate(cache, {
    size: [WIDTH, DEPTH],
    at: [0, 0.0006, 0],
    color: '#ffc295',
    opacity: 1,
    radius: 0.0079,
  });
  const glow = new Mesh(
    cache.geometry('glow', () => new PlaneGeometry(1, 0.3).rotateX(-Math.PI / 2)),
    cache.ownMaterial(
      'glow',
      () =>
        new MeshBasicMaterial({
          map: cache.texture('glow', () => paintTexture(256, 64, paintGlow)),
          ...ADDED_LIGHT,
          opacity: 0.52,
          toneMapped: false,
        }),
    ),
  );
  glow.position.y = 0.0012;
  const groove = createPlate(cache, {
    size: [WIDTH, DEPTH],
    at: [0, 0, 0],
    color: '#1d0f14',
    radius: 0.0079,
  });
  groove.renderOrder = 3;
  glow.renderOrder = 4;
  bar.renderOrder = 5;
  group.add(groove, glow, bar);
  group.visible = false;

  return {
    group,
    /** `left` is the remaining share of the time, from 1 to 0. */
    show(player: PlayerIndex | null, left: number): void {
      group.visible = player !== null;
      group.position.set(0, y, player === 0 ? z : -z);
      bar.scale.x = Math.max(0.001, left);
      glow.scale.x = WIDTH * left + 0.24;
    },
  };
}
