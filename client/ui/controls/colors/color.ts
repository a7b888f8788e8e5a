/** Hue in degrees, saturation and brightness from 0 to 1. */
export type Hsv = {
  hue: number;
  saturation: number;
  brightness: number;
};

/** Parses a hex colour and returns it as `#rrggbb`. Accepts three or six digits, with or without "#". */
export function readHex(text: string): string | undefined {
  const [, digits] = /^#?([\da-f]{3}|[\da-f]{6})$/i.exec(text.trim()) ?? [];
  if (!digits) return undefined;
  return `#${digits.length === 3 ? digits.replace(/./g, '$&$&') : digits}`.toLowerCase();
}

export function toHsv(hex: string): Hsv {
  // Text that isn't a hex colour counts as black.
  const number = Number.parseInt((readHex(hex) ?? '#000000').slice(1), 16);
  const red = (number >> 16) / 255;
  const green = ((number >> 8) & 255) / 255;
  const blue = (number & 255) / 255;
  const brightness = Math.max(red, green, blue);
  const range = brightness - Math.min(red, green, blue);
  // Position on the colour wheel in steps of 60 degrees, measured from the strongest channel.
  // Adding 6 for red avoids a negative hue when blue exceeds green; `% 360` below turns a full 360
  // back into 0.
  const sixth =
    range === 0
      ? 0
      : brightness === red
        ? (green - blue) / range + 6
        : brightness === green
          ? (blue - red) / range + 2
          : (red - green) / range + 4;
  // For black, `&&` returns 0 instead of dividing by zero.
  return { hue: (sixth * 60) % 360, saturation: brightness && range / brightness, brightness };
}

export function toHex({ hue, saturation, brightness }: Hsv): string {
  // For pure red (hue 0), offset 5 takes nothing away and gives `ff`, while offsets 3 and 1 take
  // away everything and give `00`.
  const channel = (offset: number) => {
    const sixth = (offset + hue / 60) % 6;
    const share = brightness - brightness * saturation * Math.max(0, Math.min(sixth, 4 - sixth, 1));
    return Math.round(share * 255)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(5)}${channel(3)}${channel(1)}`;
}
