import { startHub } from '#core/hub/chatHub.ts';
import { command } from '#core/hub/commands.ts';
import { replaceConnectionIfSlow } from '#core/hub/supervision.ts';
import { getScreen } from '#core/navigation/screens.ts';

type WatchShareDialogProps = {
  /** The message to send: a name and a link. */
  content: string;
  onClose(): void;
};

const share = command('ShareWatchMessage', replaceConnectionIfSlow);

/** Sends a title or collection to friends and channels, with an optional comment. */
export function WatchShareDialog({ content, onClose }: WatchShareDialogProps) {
  const Forward = getScreen('forward');
  return (
    <Forward
      source={{ content, attachment: null, authorName: '' }}
      onShare={async (kind, id, comment) => {
        await startHub();
        await share(kind, id, comment ? `${comment}\n\n${content}` : content);
      }}
      onClose={onClose}
    />
  );
}
