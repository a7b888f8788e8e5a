import type { CanvasTexture, Mesh, MeshStandardMaterial, Object3D, PointLight } from 'three';
import type { DenMirror } from '#rooms/scene/denRoom.ts';

export type Turntable = {
  /** The record, which turns about y while music plays. */
  readonly spin: Object3D;
  readonly arm: Object3D;
  readonly led: MeshStandardMaterial;
};

/** Parts that the den moves. The pieces add them while they are built. */
export const createMovingParts = () => ({
  flickerLights: [] as PointLight[],
  /** Functions that draw the flames of a fire at a tick: 1, 2, 3 … */
  fires: [] as ((tick: number) => void)[],
  /** Functions that paint one frame of an arcade game: 1, 2, 3 … */
  arcadeScreens: [] as ((frame: number) => void)[],
  turntables: [] as Turntable[],
  mirrors: [] as DenMirror[],
  dashboardTextures: [] as CanvasTexture[],
});

export const DASHBOARD_SCREEN_NAME = 'den-dashboard-screen';

/** True if a mesh stays separate when furniture is merged, because it moves, changes or is searched for by name later. */
export const isKeptSeparate = ({ name, userData }: Mesh): boolean =>
  Boolean(userData.denAnimated || userData.denMirror) || name === DASHBOARD_SCREEN_NAME;
