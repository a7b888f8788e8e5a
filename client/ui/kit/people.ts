/**
 * Maps the path of each sample picture to its URL as the module loads, then builds the sample
 * people from that map. The map has to come first, because creating a person looks up a picture
 * immediately.
 */
const pictures = import.meta.glob<string>('../../../localserver/demoData/pictures/*', {
  eager: true,
  query: '?url',
  import: 'default',
});

/**
 * The prefix must match the glob above exactly, as the keys are those relative paths. An unknown
 * file gives undefined.
 */
export const picture = (file: string) => pictures[`../../../localserver/demoData/pictures/${file}`];

/**
 * The name also determines the picture: 'Maya' looks up `face-maya.webp`.
 */
const person = (name: string, color: string) => ({
  id: name,
  name,
  color,
  src: picture(`face-${name.toLowerCase()}.webp`),
});

export const maya = person('Maya', '#d99a3a');
export const jonas = person('Jonas', '#3f7f8f');
export const noor = person('Noor', '#8a76cf');
export const ada = person('Ada', '#a8527e');
export const theo = person('Theo', '#6d9455');
export const kofi = person('Kofi', '#b98a5a');
export const sam = person('Sam', '#4a9b8f');
export const ines = person('Ines', '#6f9fc6');
export const luca = person('Luca', '#4f79b8');
