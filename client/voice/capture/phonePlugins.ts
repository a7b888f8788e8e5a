import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

/** The Android app's own plugins for calls. Import this file only in that app, and only when a plugin is needed. */

type ScreenEvents = {
  /** A JPEG image in base64. */
  frame: { readonly data: string };
  /** Interleaved stereo PCM in base64: 16-bit little-endian, 48 kHz. */
  audio: { readonly data: string };
  audioUnavailable: unknown;
  /** The user has stopped sharing in Android's own controls. */
  stopped: unknown;
};

export type ScreenCapturePlugin = {
  start(options: {
    readonly maxWidth: number;
    readonly fps: number;
    readonly quality: number;
    readonly includeAudio: boolean;
  }): Promise<{ readonly width: number; readonly height: number }>;
  stop(): Promise<void>;
  audioCaptureSupported(): Promise<{ readonly supported: boolean }>;
  addListener<Name extends keyof ScreenEvents>(
    name: Name,
    listener: (event: ScreenEvents[Name]) => void,
  ): Promise<PluginListenerHandle>;
};

export const ScreenCapture = registerPlugin<ScreenCapturePlugin>('ScreenCapture');

/** Keeps the microphone active while the app is in the background. */
export const CallKeepAlive = registerPlugin<{ start(): Promise<void>; stop(): Promise<void> }>(
  'CallKeepAlive',
);
