/*
 * Paints the still artwork of a cabinet: the lit sign, the side panels and the control deck. Each
 * painter doubles the scale first and then works in half-size units, so a canvas of 512 × 176 is
 * covered by 256 × 88.
 */
import { type Context, centerText, fillShape, strokeCircle, withStops } from '#scene/painting.ts';
export type Art = { readonly title: string; readonly primary: string; readonly secondary: string };

export function paintMarquee(context: Context, { title, primary, secondary }: Art): void {
  context.scale(2, 2);
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 88), [
    [0, '#0b0820'],
    [1, '#241046'],
  ]);
  context.fillRect(0, 0, 256, 88);
  // Multiplying and wrapping scatters the stars without random numbers, so they are the same on
  // each sign.
  for (let star = 0; star < 40; star++) {
    context.fillStyle = `rgba(255,255,255,${0.25 + 0.15 * (star % 4)})`;
    context.fillRect((67 * star) % 256, (29 * star) % 88, 1.5, 1.5);
  }
  centerText(context, 'italic 900 34px sans-serif');
  context.lineWidth = 5;
  context.lineJoin = 'round';
  context.strokeStyle = secondary;
  context.shadowColor = primary;
  context.shadowBlur = 28;
  // The outline and its glow go first, so that the white letters stay crisp on top. Titles wider
  // than 236 are squeezed to fit.
  context.strokeText(title, 128, 46, 236);
  // Otherwise the filled letters would cast a glow too.
  context.shadowBlur = 0;
  context.fillStyle = '#ffffff';
  context.fillText(title, 128, 46, 236);
}

export function paintSideArt(context: Context, { title, primary, secondary }: Art): void {
  context.scale(2, 2);
  context.fillStyle = '#0d0b18';
  context.fillRect(0, 0, 160, 212);
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 160, 212), [
    [0, primary],
    [1, secondary],
  ]);
  context.globalAlpha = 0.9;
  for (let band = 0; band < 4; band++) {
    // Bands are 50 wide but only 46 apart, so neighbours overlap slightly.
    const left = 46 * band;
    fillShape(context, [
      [left - 40, 212],
      [left + 10, 212],
      [left + 120, 0],
      [left + 70, 0],
    ]);
  }
  // Restores full opacity for the title.
  context.globalAlpha = 1;
  // Moves the origin to the centre and turns it, so the title at 0, 0 reads upwards.
  context.translate(80, 106);
  context.rotate(-Math.PI / 2);
  centerText(context, 'italic 900 26px sans-serif');
  context.lineWidth = 5;
  context.lineJoin = 'round';
  context.strokeStyle = '#0d0b18';
  context.strokeText(title, 0, 0, 200);
  context.fillStyle = '#ffffff';
  context.fillText(title, 0, 0, 200);
}

export function paintDeck(context: Context, { primary, secondary }: Art): void {
  context.scale(2, 2);
  context.fillStyle = '#14121f';
  context.fillRect(0, 0, 256, 88);
  context.strokeStyle = primary;
  context.lineWidth = 3;
  context.strokeRect(4, 4, 248, 80);
  context.font = 'bold 14px sans-serif';
  context.fillStyle = secondary;
  context.fillText('1P', 36, 76);
  context.fillText('2P', 150, 76);
  context.strokeStyle = 'rgba(255,255,255,.18)';
  context.lineWidth = 2;
  for (const x of [32, 146]) strokeCircle(context, [x, 44], 18);
}
