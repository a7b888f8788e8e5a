import { registerPlugin } from '@capacitor/core';

/**
 * The Android app's own floating window for calls. Import this file only in that app, and only when the plugin is needed.
 * It sends the window events `quorvel:call-pip` and `quorvel:call-pip-return`.
 */
export const CallPictureInPicture = registerPlugin<{
  configure(options: { readonly enabled: boolean }): Promise<{ readonly supported: boolean }>;
}>('CallPictureInPicture');
