import { DoorOpen } from 'lucide-react';
import type { RoomTheme } from '#contract/places/servers.ts';
import { useRoom } from '#core/navigation/room.ts';
import { isDesktop } from '#core/platform/platform.ts';
import { getKnownTheme } from '#parts/roomThemes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useVoice } from '../stores/voice.ts';

/** Returns the tooltip of the button to a voice channel's 3D room, and whether the button can be pressed. */
function getRoomButtonState(
  theme: RoomTheme,
  isHere: boolean,
): { readonly tip: string; readonly isEnabled: boolean } {
  if (!isHere) return { tip: 'Join this voice channel to enter its 3D room', isEnabled: false };
  if (theme === 'None') {
    return { tip: 'A server manager can enable a 3D room theme in Server Settings', isEnabled: false };
  }
  return { tip: `Enter the ${theme === 'GameRoom' ? 'Game Room' : getKnownTheme(theme)}`, isEnabled: true };
}

type EnterRoomButtonProps = {
  readonly channelId: string;
  readonly roomTheme?: RoomTheme;
  /** Shown next to the icon. Without it, only the icon is shown. */
  readonly label?: string;
};

/** Opens the 3D room of the joined voice channel. Hidden on devices that can't show 3D rooms. */
export function EnterRoomButton({ channelId, roomTheme = 'None', label }: EnterRoomButtonProps) {
  const isHere = useVoice(state => state.channelId === channelId);
  if (!isDesktop || roomTheme === 'Den') return null;
  const { tip, isEnabled } = getRoomButtonState(roomTheme, isHere);
  const enter = () => {
    const { room, launch, closeTablet } = useRoom.getState();
    if (room?.id === channelId) closeTablet();
    else launch(channelId);
  };
  const shared = {
    'aria-label': `Enter ${getKnownTheme(roomTheme)} room`,
    'data-tip': tip,
    disabled: !isEnabled,
    onClick: enter,
  };
  if (!label) {
    return (
      <IconButton label={tip} {...shared}>
        <DoorOpen />
      </IconButton>
    );
  }
  return (
    <Button kind="warm" {...shared}>
      <DoorOpen />
      {label}
    </Button>
  );
}
