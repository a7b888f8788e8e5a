import { registerPlugin } from '@capacitor/core';

/**
 * The phone shell's own floating window for calls; import this file when it is needed, and in the shell alone.
 * The window tells the page by the events `quorvel:call-pip`, with {active} as detail, and `quorvel:call-pip-return`.
 */
export const CallPictureInPicture = registerPlugin<{
  configure(options: { readonly enabled: boolean }): Promise<{ readonly supported: boolean }>;
}>('CallPictureInPicture');
