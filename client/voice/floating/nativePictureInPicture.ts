import { registerPlugin } from '@capacitor/core';

/**
 * The phone shell's own floating window for calls; import this file when it is needed, and in the shell alone.
 * It speaks to the page by the window events `quorvel:call-pip` and `quorvel:call-pip-return`.
 */
export const CallPictureInPicture = registerPlugin<{
  configure(options: { readonly enabled: boolean }): Promise<{ readonly supported: boolean }>;
}>('CallPictureInPicture');
