export const BOARD_COLORS = {
  border: '#4a2e1c',
  light: '#e6cfa3',
  dark: '#a8784c',
  /** The colour of player 0's pieces. */
  ivory: '#f1e6cf',
  /** The colour of player 1's pieces. */
  ebony: '#3a2a20',
  gold: '#d8b04a',
  select: '#ffd54a',
  target: '#4cc06a',
  last: '#7fb4ff',
  check: '#e0453a',
} as const;
