/*
 * A sidebar row for one text channel: the row itself selects the channel, and a separate button
 * beside it mutes or unmutes it. Selection, mute and unread each come from a different store, read
 * through selectors that give only this channel's value.
 */
import { Bell, BellOff, Hash } from 'lucide-react';
import { memo } from 'react';
import type { Channel } from '../../../../../contract/places/servers.ts';
import { useChat } from '../../../../core/live/chat.ts';
import { sounds } from '../../../../core/notices/sounds.ts';
import { useSettings } from '../../../../core/preferences/settings.ts';
import { IconButton } from '../../../../ui/controls/IconButton.tsx';
import { Count } from '../../../../ui/marks/Count.tsx';
import { RowItem } from '../../../../ui/rows/RowItem.tsx';
import { openDialog } from '../../dialogs/openDialogs.ts';
import { useMenuAt } from '../../dialogs/useMenuAt.ts';
import { useNavigation } from '../../navigation/navigation.ts';
import styles from './channels.module.css';

/** A text channel in the sidebar. */
export const TextChannel = memo(function TextChannel({ channel }: { channel: Channel }) {
  const { id, name } = channel;
  // While the home view is open no channel counts as current, though the selected id is kept.
  const isCurrent = useNavigation(state => !state.homeView && state.selectedChannelId === id);
  const isMuted = useSettings(state => state.mutedChannels.includes(id));
  // The mute is applied inside the selector, so a muted channel gives 0 whatever arrives and new
  // messages do not render it. A channel without an entry counts as 0 too.
  const unread = useChat(state => (isMuted ? 0 : (state.unread[id] ?? 0)));
  const menuHandlers = useMenuAt(at => openDialog('channelMenu', { ...at, channelId: id, name }));
  const select = () => {
    // The sound marks a real change of place, so a click on the channel already open stays silent.
    // The channel is shown in either case.
    if (!isCurrent) sounds.click();
    useNavigation.getState().showChannel(id);
  };
  return (
    <div className={styles.row}>
      <RowItem
        icon={<Hash />}
        end={<Count n={unread} />}
        unread={unread > 0}
        muted={isMuted}
        aria-current={isCurrent ? 'page' : undefined}
        title={name}
        onClick={select}
        {...menuHandlers}
      >
        {name}
      </RowItem>
      <IconButton
        label={isMuted ? 'Unmute channel' : 'Mute channel'}
        className={isMuted ? styles.muted : styles.mute}
        onClick={() => useSettings.getState().toggleMuteChannel(id)}
      >
        {isMuted ? <BellOff className="s" /> : <Bell className="s" />}
      </IconButton>
    </div>
  );
});
