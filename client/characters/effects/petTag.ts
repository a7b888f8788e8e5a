import { Sprite, SpriteMaterial } from 'three';
import { cutText } from '#rules/text/cutText.ts';
import { centerText, fillRound } from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';

const WIDEST = 220;

/**
 * Creates the name tag that floats above a pet. Returns null if the pet has no name. The caller positions it with the pet.
 */
export function createPetTag(petName: string, color: string): Sprite | null {
  const name = petName.trim();
  if (!name) return null;
  const map = paintTexture(256, 64, paint => {
    paint.fillStyle = 'rgba(14, 12, 24, 0.82)';
    fillRound(paint, [4, 8, 248, 48], 24);
    paint.strokeStyle = color;
    paint.lineWidth = 3;
    paint.stroke();

    centerText(paint, '600 26px system-ui, sans-serif');
    paint.fillStyle = '#f4efff';
    let shown = name;
    while (shown && paint.measureText(shown).width > WIDEST) shown = cutText(shown, shown.length - 1);
    paint.fillText(shown + (shown === name ? '' : '…'), 128, 33);
  });
  const tag = new Sprite(new SpriteMaterial({ map, transparent: true, depthTest: false }));
  tag.renderOrder = 5;
  tag.matrixAutoUpdate = false;
  tag.matrixWorldAutoUpdate = false;
  return tag;
}
