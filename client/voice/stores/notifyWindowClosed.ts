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
      (status === 'active' || status === 'outgoing') && `in a call with ${other?.displayName ?? 'someone'}`,
      channelId !== null && `in ${channelName ?? 'a voice channel'}`,
    ].filter(Boolean);
    if (talks.length > 0)
      showOnDesktop({
        title: `You're still ${talks.join(' and ')}`,
        body: "Closing the window doesn't disconnect you. Open Quorvel again to leave.",
        silent: true,
      });
  });
