/** Returns the relative luminance from 0 (black) to 1 (white), or undefined for anything but a plain colour. */
export function luminance(color: string): number | undefined {
  const [, ...channels] = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color) ?? [];
  if (channels.length === 0) return undefined;
  const [red = 0, green = 0, blue = 0] = channels.map(hex => {
    const value = Number.parseInt(hex, 16) / 255;
    return value <= 0.03928 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** Returns the contrast ratio of two colours, from 1 to 21. */
export function contrast(color: string, other: string): number {
  const [darker = 0, lighter = 1] = [luminance(color) ?? 0, luminance(other) ?? 1].sort((a, b) => a - b);
  return (lighter + 0.05) / (darker + 0.05);
}
