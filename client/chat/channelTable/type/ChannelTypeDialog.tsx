/*
 * Loads a channel's table settings and hands over to the editor once they show that the user may
 * manage the channel. In all other cases a plain dialog tells whether the settings are loading,
 * the permission is missing, or a problem occurred that can be retried.
 */
import { X } from 'lucide-react';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { useChannelTable } from '../useChannelTable.ts';
import { ChannelTypeEditor } from './ChannelTypeEditor.tsx';

type ChannelTypeDialogProps = ScreenProps['channelType'];

export default function ChannelTypeDialog({ channel, onClose }: ChannelTypeDialogProps) {
  const { table, isOnlyChat, error, reload } = useChannelTable(channel.id, { isFresh: true });
  // Comes before the check for errors, so a failed reload doesn't replace an open editor and its
  // unsaved input, provided the hook still returns the table.
  if (table?.canManage) {
    return <ChannelTypeEditor channelId={channel.id} table={table} onClose={onClose} onSaved={reload} />;
  }
  const problem = error || (isOnlyChat && "This channel can't be turned into a table.");
  return (
    <Dialog
      title={`Channel type · #${channel.name}`}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
      actions={problem && <Button onClick={reload}>Retry</Button>}
      onClose={onClose}
    >
      {problem ? (
        <p role="alert">{problem}</p>
      ) : (
        <p>
          {table
            ? 'You need Manage Channels permission to change this channel.'
            : 'Loading channel settings...'}
        </p>
      )}
    </Dialog>
  );
}
