/*
 * Creates the round signs that float above usable pieces, and switches and moves them while the
 * den runs. Every sign is a sprite made by add; signs for music and for the dashboard are also
 * kept in lists of their own, so they can change as a group. The music signs share one equaliser
 * texture, which showMusic creates when first needed and paintMusic redraws frame by frame.
 */
import { type CanvasTexture, type Object3D, Sprite, SpriteMaterial, type Texture } from 'three';
import { type Context, centerText } from '#scene/painting.ts';
import type { PropToolkit } from '../toolkit/propToolkit.ts';

const SIZE = 0.2;
const EQUALISER_SIZE = 0.26;
const BARS = [0, 1, 2, 3];

function paintEmoji(context: Context, emoji: string): void {
  context.fillStyle = 'rgba(30,22,16,.82)';
  context.strokeStyle = '#ffd59a';
  context.lineWidth = 3;
  context.beginPath();
  context.arc(32, 32, 28, 0, 2 * Math.PI);
  context.fill();
  context.stroke();
  centerText(context, '30px sans-serif');
  context.fillStyle = '#ffffff';
  context.fillText(emoji, 32, 34);
}

function paintEqualiser(context: Context, frame: number): void {
  context.clearRect(0, 0, 64, 64);
  context.fillStyle = 'rgba(42,26,10,.92)';
  context.strokeStyle = '#ffc56b';
  context.lineWidth = 4;
  context.beginPath();
  context.arc(32, 32, 29, 0, 2 * Math.PI);
  context.fill();
  context.stroke();
  context.fillStyle = '#ffc56b';
  for (const bar of BARS) {
    // The sine keeps each bar between 8 and 32 pixels high, and 1.6 per bar puts neighbours out of
    // step. At frame 0, bar 0 is 8 + 0.5 * 24 = 20 high, so it runs from y 24 down to 44.
    const height = 8 + (0.5 + 0.5 * Math.sin(0.7 * frame + 1.6 * bar)) * 24;
    context.fillRect(15 + 9 * bar, 44 - height, 6, height);
  }
}

/** The small round signs above everything that can be used. They can't be clicked. */
export function createHints(tools: PropToolkit) {
  const hints: { readonly sprite: Sprite; readonly base: number }[] = [];
  const musicHints: { readonly sprite: Sprite; readonly emoji: Texture | null }[] = [];
  const dashboardHints: Sprite[] = [];
  let equaliser: CanvasTexture | null = null;
  let frame = 0;

  function add(parent: Object3D, emoji: string, height: number): Sprite {
    const map = tools.painted(`hint ${emoji}`, [64, 64], context => paintEmoji(context, emoji));
    const sprite = new Sprite(tools.track(new SpriteMaterial({ map, transparent: true, depthWrite: false })));
    sprite.scale.setScalar(SIZE);
    sprite.position.y = height;
    // Leaves no hit for a raycaster, so a click reaches the piece behind the sign.
    sprite.raycast = () => undefined;
    parent.add(sprite);
    // The base height is kept because bob overwrites position.y. Adding to the current position
    // instead would make the sign drift.
    hints.push({ sprite, base: height });
    return sprite;
  }
  function paintMusic(): void {
    const context = equaliser?.image.getContext('2d');
    if (!equaliser || !context) return;
    paintEqualiser(context, ++frame);
    equaliser.needsUpdate = true;
  }

  return {
    add,
    /** Adds a hint that turns into a moving equaliser while music plays. */
    addForMusic(parent: Object3D, height: number): void {
      const sprite = add(parent, '🎵', height);
      musicHints.push({ sprite, emoji: sprite.material.map });
    },
    addForDashboard(parent: Object3D, height: number): void {
      dashboardHints.push(add(parent, '📡', height));
    },
    showDashboard(on: boolean): void {
      for (const sprite of dashboardHints) sprite.visible = on;
    },
    showMusic(on: boolean): void {
      // Without music signs no texture is created, and paintMusic then returns early.
      if (on && musicHints.length > 0) equaliser ??= tools.canvasTexture([64, 64], () => undefined);
      for (const { sprite, emoji } of musicHints) {
        // The emoji texture was saved in addForMusic, since this assignment replaces the sprite's
        // only reference to it.
        sprite.material.map = on ? equaliser : emoji;
        sprite.scale.setScalar(on ? EQUALISER_SIZE : SIZE);
      }
      if (on) paintMusic();
    },
    paintMusic,
    bob(now: number): void {
      hints.forEach(({ sprite, base }, at) => {
        // Moves at most 0.025 up or down, about once every 3.8 seconds. The index shifts the
        // phase, so signs don't rise together.
        sprite.position.y = base + 0.025 * Math.sin(now / 600 + at);
      });
    },
  };
}

export type Hints = ReturnType<typeof createHints>;
