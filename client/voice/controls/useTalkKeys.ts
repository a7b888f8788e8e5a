import { canShareScreen } from '#core/platform.ts';
import type { CallSession } from '../callFocus.ts';
import { talkOf } from '../stores/talkOf.ts';
import { useKeyShortcuts } from './useKeyShortcuts.ts';

/** The keys of a talk's screen, and what else that screen has. */
export function useTalkKeys(session: CallSession, more?: Readonly<Record<string, () => void>>): void {
  const { toggleMute, toggleCamera, toggleScreen } = talkOf(session);
  useKeyShortcuts(true, {
    m: toggleMute,
    v: () => void toggleCamera(),
    ...(canShareScreen && { s: () => void toggleScreen() }),
    ...more,
  });
}
