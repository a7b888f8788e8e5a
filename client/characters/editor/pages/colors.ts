/** Colours that the pages suggest. The user can also pick any other. */
export const BODY_SWATCHES = {
  skin: ['#f6d7c3', '#e9b896', '#d6a17e', '#b97c58', '#8d5a3d', '#5e3b29'],
  hair: ['#1f1a1e', '#392b25', '#7a4b2e', '#c99a62', '#e8d3a8', '#b5536a'],
  top: ['#527aab', '#e8b4b8', '#8b9a7a', '#c9b8e0', '#f2e3b3', '#3e4554'],
  bottom: ['#263746', '#3e5370', '#6b6058', '#2f3542', '#a5a0a8', '#e8e2d8'],
  shoes: ['#edf0f5', '#2f3542', '#7a5c4f', '#c7b8a3', '#e86f6f', '#6fa3e8'],
} as const;
export const STUDIO_HAIR_EXTRAS = ['#d3c4ff', '#81c9e8', '#ed95bc', '#f3f0e9'] as const;
export const EYE_COLORS = ['#568ab8', '#4b9b80', '#9561c8', '#b95e7d', '#a97d42', '#554039'] as const;
export const RIM_COLORS = ['#ff88cc', '#7fd6ff', '#ffd27a', '#a6ff9e', '#c78cff'] as const;
/**
 * Shared by held items and wearables, so a change here shows on both pages.
 */
export const WEAR_COLORS = [
  '#f2a7c3',
  '#ffd36b',
  '#8fd0ff',
  '#b8f28f',
  '#c39bff',
  '#ffffff',
  '#3d3346',
  '#e8604c',
] as const;
/**
 * Offered for every aura that has a colour row.
 */
export const AURA_COLORS = ['#ffe08a', '#ff8fb8', '#9fd8ff', '#b8f28f', '#c9a6ff', '#ffffff'] as const;
export const TAG_COLORS = ['#7c6cff', '#ff6fa8', '#3fc6b5', '#ffb347', '#5aa9ff', '#e8604c'] as const;
/**
 * `PetPage` takes `realistic` for pets in `REALISTIC_PETS` and `built` for the others. A colour
 * missing from the list passed to `SwatchPicker` is treated as coming from the picker, so its
 * changes are grouped for undoing.
 */
export const PET_COLORS = {
  realistic: ['#c57e45', '#88573d', '#ffffff', '#3d3346', '#a8a8b8', '#ff9fbf', '#9fe0a0'],
  built: ['#f3c08a', '#ffffff', '#3d3346', '#a8a8b8', '#ff9fbf', '#9fe0a0'],
} as const;
