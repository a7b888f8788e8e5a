/** Returns the default colour of a rug's pattern: the rug's own colour, mixed with 35% white. */
export const rugAccentColor = (color: string): string =>
  `#${[1, 3, 5]
    .map(start => Number.parseInt(color.slice(start, start + 2), 16))
    .map(channel =>
      Math.round(channel * 0.65 + 89.25)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`;
