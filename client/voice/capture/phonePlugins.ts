import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

/** The phone shell's own plugins for calls; import this file when they are needed, and in the Android shell alone. */

type ScreenEvents = {
  /** One JPEG picture in base64. */
  frame: { readonly data: string };
  /** 16-bit little-endian samples in base64, interleaved: 48,000 a second on each of two channels. */
  audio: { readonly data: string };
  audioUnavailable: unknown;
  /** The user has ended it from the system's side. */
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

/** Keeps the microphone alive while the app is in the background. */
export const CallKeepAlive = registerPlugin<{ start(): Promise<void>; stop(): Promise<void> }>(
  'CallKeepAlive',
);
