import type { DialogProps } from '#core/navigation/screens.ts';
import { UserMenu } from '../UserMenu.tsx';

/** The menu of somebody in a voice channel, wherever they are listed. */
export default function VoiceUserMenu({
  onClose,
  ...target
}: DialogProps['voiceUserMenu'] & { onClose(): void }) {
  return <UserMenu session="voice" target={target} onClose={onClose} />;
}
