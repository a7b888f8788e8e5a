import { command } from '#core/hub/commands.ts';
import { getScreen } from '#core/navigation/screens.ts';

type WatchShareDialogProps = {
  /** The message to send: a name and a link. */
  content: string;
  onClose(): void;
};

const share = command('ShareWatchMessage');

/** Sends a title or collection to friends and channels, with an optional comment. */
export function WatchShareDialog({ content, onClose }: WatchShareDialogProps) {
  const Forward = getScreen('forward');
  return (
    <Forward
      source={{ content, attachment: null, authorName: '' }}
      onShare={(kind, id, comment) => share(kind, id, comment ? `${comment}\n\n${content}` : content)}
      onClose={onClose}
    />
  );
}
