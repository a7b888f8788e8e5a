import type { CanvasTexture, Mesh, MeshStandardMaterial, Object3D, PointLight } from 'three';
import type { DenMirror } from '#rooms/scene/denRoom.ts';

export type Turntable = {
  /** The record, which turns about y while music plays. */
  readonly spin: Object3D;
  readonly arm: Object3D;
  readonly led: MeshStandardMaterial;
};

/** What pieces hand over to the den, which moves it. */
export const createMovingParts = () => ({
  /** Burn unevenly. */
  flickerLights: [] as PointLight[],
  /** Each draws its flames as they are at that tick of the fires' clock: 1, 2, 3 … */
  fires: [] as ((tick: number) => void)[],
  /** Each paints that frame of its game: 1, 2, 3 … */
  arcadeScreens: [] as ((frame: number) => void)[],
  turntables: [] as Turntable[],
  mirrors: [] as DenMirror[],
  dashboardTextures: [] as CanvasTexture[],
});

export const DASHBOARD_SCREEN_NAME = 'den-dashboard-screen';

/** Whether a mesh is kept as it is when furniture is merged: it moves, changes or is looked for by itself later. */
export const staysApart = ({ name, userData }: Mesh): boolean =>
  Boolean(userData.denAnimated || userData.denMirror) || name === DASHBOARD_SCREEN_NAME;
