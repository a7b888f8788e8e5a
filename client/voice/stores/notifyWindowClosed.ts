import { showOnDesktop } from '#core/notifications/notify.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useCall } from './call.ts';
import { useVoice } from './voice.ts';

/**
 * Notifies the user when they close the desktop window during a talk. That only hides the window, so people who think they
 * have hung up could be heard and seen without knowing. Returns a function that stops this.
 */
export const notifyWindowClosed = () =>
  getDesktopBridge().window?.onClosed?.(() => {
    const { status, other } = useCall.getState();
    const { channelId, channelName } = useVoice.getState();
    const talks = [
      (status === 'active' || status === 'outgoing') && `a call with ${other?.displayName ?? 'someone'}`,
      channelId !== null && (channelName ?? 'a voice channel'),
    ].filter(Boolean);
    if (talks.length > 0)
      showOnDesktop({
        title: `You are still in ${talks.join(' and ')}`,
        body: "Closing the window doesn't end the call.",
        silent: true,
      });
  });
