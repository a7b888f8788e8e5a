/*
 * Renders an icon button that opens the dialog for inviting people to the given voice channel,
 * handing it the channel's id and name.
 */
import { UserPlus } from 'lucide-react';
import type { Channel } from '#contract/places/servers.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';

type InviteButtonProps = {
  /**
   * Just these two fields are needed, so callers can pass a full channel or a small object.
   */
  channel: Pick<Channel, 'id' | 'name'>;
  label?: string;
  className?: string;
};

export const InviteButton = ({
  channel,
  label = 'Invite friends to voice',
  className,
}: InviteButtonProps) => (
  <IconButton
    label={label}
    aria-description={channel.name}
    className={className}
    onClick={() => openDialog('inviteToVoice', { channelId: channel.id, channelName: channel.name })}
  >
    <UserPlus />
  </IconButton>
);
