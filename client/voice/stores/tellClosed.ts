import { showOnDesktop } from '#core/notifications/notify.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { useCall } from './call.ts';
import { useVoice } from './voice.ts';

/**
 * Closing the desktop program's window only hides it: who takes that for hanging up would be heard and seen without
 * knowing. Gives the function that ends it.
 */
export const tellClosed = () =>
  desktopBridge().window?.onClosed?.(() => {
    const { status, other } = useCall.getState();
    const { channelId, channelName } = useVoice.getState();
    const talks = [
      (status === 'active' || status === 'outgoing') && `a call with ${other?.displayName ?? 'somebody'}`,
      channelId !== null && (channelName ?? 'a voice channel'),
    ].filter(Boolean);
    if (talks.length > 0)
      showOnDesktop({
        title: `You are still in ${talks.join(' and ')}`,
        body: 'Closing the window does not hang up.',
        silent: true,
      });
  });
