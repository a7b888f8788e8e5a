/*
 * Shows the room's theme, as a list to choose from or as plain text, depending on the user's
 * permissions. A choice is sent as a change to the voice channel and isn't stored here, so the
 * list keeps showing the theme prop until the parent passes a new one. Errors from the request and
 * from the scene share one place, where the request's error comes first.
 */
import type { RoomTheme } from '#contract/places/servers.ts';
import { api } from '#core/requests/api.ts';
import { usePermissions } from '#core/servers/currentServer.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import { ROOM_THEME_LABELS, ROOM_THEMES } from '#parts/roomThemes.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { GlassError } from '#ui/notices/NoteLine.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { useRoomAction } from '../../session/useRoomAction.ts';
import { useRoomView } from '../roomView.ts';
import styles from './header.module.css';

/** Shown for themes that this version doesn't know. */
const UNNAMED = 'Lounge';

/** Shows the room's theme. People who manage the channel can change it for everyone. */
export function ThemeControl({ theme }: { theme: RoomTheme }) {
  const channelId = useVoice(state => state.channelId);
  const serverId = useVoice(state => state.serverId);
  const sceneError = useRoomView(view => view.sceneError);
  // The theme of a den is fixed, even for people who manage channels. While the permissions are
  // undefined, this is too, and the theme appears as plain text.
  const canChange = usePermissions(serverId ?? undefined)?.canManageChannels && theme !== 'Den';
  const { busy, error, run } = useRoomAction(theme);
  const choose = (roomTheme: RoomTheme) =>
    run({ errorText: 'Could not change the room theme.' }, async () => {
      // The voice store can lack either ID. In that case nothing is sent and no error is shown.
      if (!serverId || !channelId) return;
      // The room gets its new theme from the channel, just as when someone else changes it.
      const reloadChannels = () => reloadLists(serverId, 'channels');
      // The channels are reloaded after a failure as well, so the list matches the server either
      // way. A failed update still rejects after that, which lets run report the error text.
      await api.updateChannel(serverId, channelId, { roomTheme }).finally(reloadChannels);
    });
  return (
    <>
      <Glass className={styles.theme}>
        {canChange ? (
          <Select
            aria-label="Room theme"
            lead="Room theme"
            value={theme}
            choices={ROOM_THEMES}
            placeholder={UNNAMED}
            disabled={busy}
            onChange={choose}
          />
        ) : (
          <span>{ROOM_THEME_LABELS[theme] ?? UNNAMED}</span>
        )}
      </Glass>
      {(error || sceneError) && <GlassError>{error || sceneError}</GlassError>}
    </>
  );
}
