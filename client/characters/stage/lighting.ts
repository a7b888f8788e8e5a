/*
 * Holds a table of light moods and applies them to a scene. `lightScene` adds three lights once
 * and returns a setter that keeps hold of them. Each call looks up a row by its id and copies its
 * colours and strengths onto those same lights.
 */
import { DirectionalLight, HemisphereLight, type Scene } from 'three';

/** The moods a character can be looked at in. */
export const LIGHTS = [
  {
    id: 'soft',
    label: 'Soft',
    sky: '#f0f5ff',
    ground: '#55536e',
    hemi: 2.5,
    key: '#fff0db',
    keyI: 3,
    rim: '#8cafff',
    rimI: 2,
  },
  {
    id: 'warm',
    label: 'Warm',
    sky: '#fff1dc',
    ground: '#6e4f3a',
    hemi: 2.3,
    key: '#ffc98a',
    keyI: 3.4,
    rim: '#ff9a6b',
    rimI: 1.6,
  },
  {
    id: 'cool',
    label: 'Cool',
    sky: '#e6f0ff',
    ground: '#3d4b6e',
    hemi: 2.4,
    key: '#d8e6ff',
    keyI: 2.8,
    rim: '#7fd6ff',
    rimI: 2.4,
  },
  {
    id: 'drama',
    label: 'Drama',
    sky: '#b9c2e0',
    ground: '#1a1c28',
    hemi: 1,
    key: '#fff3e0',
    keyI: 4.2,
    rim: '#c78cff',
    rimI: 4,
  },
  {
    id: 'night',
    label: 'Night',
    sky: '#7f92d6',
    ground: '#151a33',
    hemi: 1.3,
    key: '#a9c1ff',
    keyI: 1.8,
    rim: '#ffd27a',
    rimI: 2.6,
  },
] as const;

/**
 * Derived from the table, so ids and rows can't drift apart.
 */
export type LightingId = (typeof LIGHTS)[number]['id'];

/** Lights a scene, softly at first; gives the way to another mood. */
export function lightScene(scene: Scene): (id: LightingId) => void {
  const around = new HemisphereLight();
  const key = new DirectionalLight();
  const rim = new DirectionalLight();
  // Directional lights shine from their position towards the origin by default: this one from the
  // front and above, the next from the opposite side, behind.
  key.position.set(3, 5, 4);
  rim.position.set(-3, 2, -3);
  scene.add(around, key, rim);
  const setLighting = (id: LightingId) => {
    // Falls back to the first row, so the fields below can be read for any id.
    const mood = LIGHTS.find(light => light.id === id) ?? LIGHTS[0];
    around.color.set(mood.sky);
    around.groundColor.set(mood.ground);
    around.intensity = mood.hemi;
    key.color.set(mood.key);
    key.intensity = mood.keyI;
    rim.color.set(mood.rim);
    rim.intensity = mood.rimI;
  };
  setLighting('soft');
  return setLighting;
}
