/*
 * Adds one hemisphere light and two directional lights to a scene, then changes moods by rewriting
 * their colours and intensities, so a switch never adds lights or moves them.
 */
import { DirectionalLight, HemisphereLight, type Scene } from 'three';
import { LIGHT_MOODS, type LightMood } from './lightMoods.ts';

/** Lights a scene, at first with the mood "soft". Returns a function that changes the lighting. */
export function lightScene(scene: Scene): (id: LightMood) => void {
  const around = new HemisphereLight();
  const key = new DirectionalLight();
  const rim = new DirectionalLight();
  key.position.set(3, 5, 4);
  rim.position.set(-3, 2, -3);
  scene.add(around, key, rim);
  const setLighting = (id: LightMood) => {
    // `find` may return undefined; an unknown id then gets the first mood in the list.
    const mood = LIGHT_MOODS.find(light => light.id === id) ?? LIGHT_MOODS[0];
    around.color.set(mood.sky);
    around.groundColor.set(mood.ground);
    around.intensity = mood.aroundPower;
    key.color.set(mood.key);
    key.intensity = mood.keyPower;
    rim.color.set(mood.rim);
    rim.intensity = mood.rimPower;
  };
  setLighting('soft');
  return setLighting;
}
