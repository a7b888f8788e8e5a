import { RefreshCw, X } from 'lucide-react';
import { getVoice } from '#core/navigation/voice.ts';
import { useReloadNeeded } from '#core/platform/reloadNeeded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Banner } from '#ui/notices/Banner.tsx';

/** Offers to reload the page when it can no longer load its code, usually because the server has a newer version. */
export function ReloadBanner() {
  const isNeeded = useReloadNeeded(state => state.isNeeded);
  if (!isNeeded) return null;
  const isTalking = getVoice().joinedChannelId() !== null || getVoice().callControls() !== null;
  // Unlike `reloadApp`, this lets the browser ask first if something unsaved would be lost.
  const reload = () => location.reload();
  return (
    <Banner
      level="warn"
      icon={<RefreshCw aria-hidden="true" />}
      end={
        <>
          <Button size="small" onClick={reload}>
            Reload
          </Button>
          <IconButton label="Dismiss" onClick={() => useReloadNeeded.setState({ isNeeded: false })}>
            <X />
          </IconButton>
        </>
      }
    >
      Quorvel may have been updated.{' '}
      {isTalking
        ? 'Leave your call or voice channel, then reload.'
        : "Some parts won't open until you reload."}
    </Banner>
  );
}
