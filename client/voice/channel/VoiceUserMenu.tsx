import type { DialogProps } from '#core/navigation/screens.ts';
import { UserMenu } from '../UserMenu.tsx';

/** The menu for someone in a voice channel, opened from any list that shows them. */
export default function VoiceUserMenu({
  onClose,
  ...target
}: DialogProps['voiceUserMenu'] & { onClose(): void }) {
  return <UserMenu talkKind="voice" target={target} onClose={onClose} />;
}
