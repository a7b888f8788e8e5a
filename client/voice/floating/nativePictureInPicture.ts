import { registerPlugin } from '@capacitor/core';

/**
 * The phone app's own floating window for calls. Import this file only there, and only when it is needed. The plugin sends
 * the window events `quorvel:call-pip` and `quorvel:call-pip-return`.
 */
export const CallPictureInPicture = registerPlugin<{
  configure(options: { readonly enabled: boolean }): Promise<{ readonly supported: boolean }>;
}>('CallPictureInPicture');
