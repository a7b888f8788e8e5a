/**
 * Lighting for a character: around it from above (`sky`) and below (`ground`), on its front (`key`)
 * and along its edges (`rim`).
 */
export const LIGHT_MOODS = [
  {
    id: 'soft',
    label: 'Soft',
    sky: '#f0f5ff',
    ground: '#55536e',
    aroundPower: 2.5,
    key: '#fff0db',
    keyPower: 3,
    rim: '#8cafff',
    rimPower: 2,
  },
  {
    id: 'warm',
    label: 'Warm',
    sky: '#fff1dc',
    ground: '#6e4f3a',
    aroundPower: 2.3,
    key: '#ffc98a',
    keyPower: 3.4,
    rim: '#ff9a6b',
    rimPower: 1.6,
  },
  {
    id: 'cool',
    label: 'Cool',
    sky: '#e6f0ff',
    ground: '#3d4b6e',
    aroundPower: 2.4,
    key: '#d8e6ff',
    keyPower: 2.8,
    rim: '#7fd6ff',
    rimPower: 2.4,
  },
  {
    id: 'drama',
    label: 'Drama',
    sky: '#b9c2e0',
    ground: '#1a1c28',
    aroundPower: 1,
    key: '#fff3e0',
    keyPower: 4.2,
    rim: '#c78cff',
    rimPower: 4,
  },
  {
    id: 'night',
    label: 'Night',
    sky: '#7f92d6',
    ground: '#151a33',
    aroundPower: 1.3,
    key: '#a9c1ff',
    keyPower: 1.8,
    rim: '#ffd27a',
    rimPower: 2.6,
  },
] as const;

/**
 * The union of the ids above: 'soft', 'warm', 'cool', 'drama' or 'night'. It follows the list, so
 * a new mood extends it without another edit. This depends on `as const`, without which the type
 * would be plain `string`. Removing 'soft' would break the call in `lightScene` that sets the
 * first mood.
 */
export type LightMood = (typeof LIGHT_MOODS)[number]['id'];
