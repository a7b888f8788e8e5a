import { ignoreFailure } from '#core/async.ts';
import { useSettings } from '#core/settings/settings.ts';
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import type { TrackKind } from './meshTypes.ts';

/** Encoder settings for sending a track to one peer. */
type SenderTuning = {
  readonly encoding: Partial<RTCRtpEncodingParameters>;
  readonly degradationPreference?: RTCDegradationPreference;
};

type Quality = Pick<SettingsRecord, 'screenResolution' | 'screenFps' | 'cameraResolution' | 'cameraFps'>;

const URGENT = { priority: 'high', networkPriority: 'high' } as const;

/** In bits per second: the total for all peers, the minimum for each, and the maximum for a resolution at `fps`. */
const SCREEN = {
  budget: 12_000_000,
  floor: 1_200_000,
  fps: 60,
  caps: { 720: 5_000_000, 1080: 12_000_000, 1440: 18_000_000, source: 25_000_000 },
  /** Bitrate → the video height that it is enough for. */
  heights: [
    [6_000_000, 1440],
    [4_000_000, 1080],
    [2_200_000, 720],
    [1_200_000, 540],
  ],
} as const;
const CAMERA = {
  budget: 4_000_000,
  floor: 400_000,
  fps: 30,
  caps: { 480: 1_000_000, 720: 2_500_000, 1080: 4_000_000 },
  heights: [
    [3_000_000, 1080],
    [1_500_000, 720],
    [700_000, 540],
  ],
} as const;
const MIN_HEIGHT = 360;

type Video = {
  readonly cap: number;
  readonly fps: number;
  /** Height of the captured video. */
  readonly height: number;
  readonly peers: number;
};

function videoEncoding({ budget, floor, fps, heights }: typeof SCREEN | typeof CAMERA, video: Video) {
  const cap = Math.round((video.fps / fps) * video.cap);
  const maxBitrate = Math.round(Math.max(floor, Math.min(cap, budget / Math.max(1, video.peers))));
  const affordable = heights.find(([bitrate]) => maxBitrate >= bitrate)?.[1] ?? MIN_HEIGHT;
  const scaleResolutionDownBy = Math.max(1, video.height / affordable);
  return { maxBitrate, maxFramerate: video.fps, scaleResolutionDownBy };
}

/** `trackHeight` is the height of the captured video, if the browser reports it. */
export function getSenderTuning(
  kind: TrackKind,
  quality: Quality,
  { peers, trackHeight }: { readonly peers: number; readonly trackHeight?: number },
): SenderTuning {
  switch (kind) {
    case 'mic':
      return { encoding: { maxBitrate: 64_000, ...URGENT } };
    case 'screenAudio':
      return { encoding: { maxBitrate: 256_000 } };
    case 'screen': {
      const { screenResolution: resolution, screenFps: fps } = quality;
      const height = resolution === 'source' ? (trackHeight ?? 1080) : Number(resolution);
      const encoding = videoEncoding(SCREEN, { cap: SCREEN.caps[resolution], fps, height, peers });
      return {
        encoding: { ...encoding, ...URGENT },
        degradationPreference: fps >= 60 ? 'balanced' : 'maintain-resolution',
      };
    }
    case 'camera': {
      const { cameraResolution: resolution, cameraFps: fps } = quality;
      const height = trackHeight ?? Number(resolution);
      const encoding = videoEncoding(CAMERA, {
        cap: CAMERA.caps[resolution] ?? CAMERA.caps[1080],
        fps,
        height,
        peers,
      });
      return { encoding, degradationPreference: 'maintain-framerate' };
    }
  }
}

async function apply(sender: RTCRtpSender, { encoding, degradationPreference }: SenderTuning) {
  const parameters = sender.getParameters();
  const [first, ...others] = parameters.encodings ?? [];
  parameters.encodings = [{ ...first, ...encoding }, ...others];
  if (degradationPreference) parameters.degradationPreference = degradationPreference;
  await sender.setParameters(parameters);
}

/** Adjusts a sender to the quality settings and the number of peers. Returns before the change is done. */
export function tuneSender(kind: TrackKind, sender: RTCRtpSender, peers: number): void {
  const trackHeight = sender.track?.getSettings().height;
  const tuning = getSenderTuning(kind, useSettings.getState(), { peers, trackHeight });
  void ignoreFailure(apply(sender, tuning), 'the connection may be closing, and it also works without this');
}
