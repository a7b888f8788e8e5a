import { useState } from 'react';
import type { RoomTheme } from '#contract/places/servers.ts';
import { errorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { useRights } from '#core/servers/currentServer.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import { ROOM_THEME_LABELS, ROOM_THEMES } from '#parts/roomThemes.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { GlassError } from '#ui/notices/NoteLine.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { useRoomView } from '../roomView.ts';
import styles from './header.module.css';

/** A room whose theme has no name here. */
const UNNAMED = 'Lounge';

/** What the room looks like. Who manages the channel changes it for everybody. */
export function ThemeControl({ theme }: { theme: RoomTheme }) {
  const channelId = useVoice(state => state.channelId);
  const serverId = useVoice(state => state.serverId);
  const sceneError = useRoomView(view => view.sceneError);
  const mayChange = useRights(serverId ?? undefined)?.canManageChannels && theme !== 'Den';
  const [isBusy, setBusy] = useState(false);
  /** It concerns the theme that was to be replaced: with the next one it is old news. */
  const [refusal, setRefusal] = useState({ theme, text: '' });

  async function choose(roomTheme: RoomTheme) {
    if (!serverId || !channelId || isBusy) return;
    setBusy(true);
    setRefusal({ theme, text: '' });
    try {
      await api.updateChannel(serverId, channelId, { roomTheme });
      // The room follows its channel there, whoever has changed it last.
      await reloadLists(serverId, 'channels');
    } catch (failure) {
      setRefusal({ theme, text: errorText(failure, 'Could not change the room theme.') });
    }
    setBusy(false);
  }

  const error = (refusal.theme === theme && refusal.text) || sceneError;
  return (
    <>
      <Glass className={styles.theme}>
        {mayChange ? (
          <Select
            aria-label="Room theme"
            lead="Room theme"
            value={theme}
            choices={ROOM_THEMES}
            placeholder={UNNAMED}
            disabled={isBusy}
            onChange={choose}
          />
        ) : (
          <span>{ROOM_THEME_LABELS[theme] ?? UNNAMED}</span>
        )}
      </Glass>
      {error && <GlassError>{error}</GlassError>}
    </>
  );
}
