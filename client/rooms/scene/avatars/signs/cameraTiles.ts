/*
 * Turns camera streams into video sprites, at most one per user. `set` compares the wanted streams
 * with the existing tiles and replaces only what changed, and a person's signs fetch their tile
 * with `of` and attach it to their own group. All tiles share one mask, which is painted for the
 * first tile and lives until `dispose`.
 */
import { type Sprite, SRGBColorSpace, type Texture, VideoTexture } from 'three';
import { ignoreFailure } from '#core/async.ts';
import { paintTileMask } from './pictures.ts';
import { createSign, ORDER, removeSign } from './sign.ts';

const WIDTH = 1.1;
/** Height in metres until the aspect ratio of the camera's video is known. */
const HEIGHT = 0.83;

export type CameraTile = {
  readonly stream: MediaStream;
  readonly sign: Sprite;
  remove(): void;
};

function createTile(stream: MediaStream, mask: Texture): CameraTile {
  const video = document.createElement('video');
  // Browsers may refuse to start a video with sound on their own.
  video.muted = true;
  video.playsInline = true;
  video.srcObject = stream;
  const map = new VideoTexture(video);
  map.colorSpace = SRGBColorSpace;
  const sign = createSign(map, WIDTH, HEIGHT);
  sign.material.alphaMap = mask;
  sign.renderOrder = ORDER.tile;
  video.addEventListener('resize', () => {
    // A video of 1280 × 720 gets a height of 1.1 × 720 / 1280 ≈ 0.62 m. The check avoids dividing
    // by zero.
    if (video.videoWidth > 0) sign.scale.y = (WIDTH * video.videoHeight) / video.videoWidth;
  });
  void ignoreFailure(video.play(), 'the tile then stays blank');
  return {
    stream,
    sign,
    remove() {
      // Disposes the video texture and the material, but not the shared mask.
      removeSign(sign);
      video.pause();
      video.srcObject = null;
    },
  };
}

/** Shows the videos of people's cameras. They move along with the person. */
export function createCameraTiles() {
  const tiles = new Map<string, CameraTile>();
  let mask: Texture | null = null;
  return {
    of: (userId: string): CameraTile | undefined => tiles.get(userId),
    /** Sets all active cameras, by user id. */
    set(feeds: ReadonlyMap<string, MediaStream>): void {
      // A replaced stream loses its tile here and gets a new one in the loop below.
      for (const [userId, tile] of tiles)
        if (feeds.get(userId) !== tile.stream) {
          tile.remove();
          tiles.delete(userId);
        }
      for (const [userId, stream] of feeds)
        if (!tiles.has(userId) && stream.getVideoTracks().length > 0) {
          mask ??= paintTileMask();
          tiles.set(userId, createTile(stream, mask));
        }
    },
    dispose(): void {
      for (const tile of tiles.values()) tile.remove();
      tiles.clear();
      mask?.dispose();
    },
  };
}
export type CameraTiles = ReturnType<typeof createCameraTiles>;
