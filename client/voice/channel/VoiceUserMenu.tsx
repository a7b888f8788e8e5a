import type { ScreenProps } from '#core/navigation/screens.ts';
import { UserMenu } from '../UserMenu.tsx';

/** The menu for someone in a voice channel, opened from any list that shows them. */
export default function VoiceUserMenu({ onClose, ...target }: ScreenProps['voiceUserMenu']) {
  return <UserMenu talkKind="voice" target={target} onClose={onClose} />;
}
