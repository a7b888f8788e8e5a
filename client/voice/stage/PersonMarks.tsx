/*
 * Small icons derived from two sources: the state of the talk and the user's own settings. The
 * talk is looked up by connection but hidden videos are stored by user, so `peers` has to
 * translate one id into the other.
 */
import { HeadphoneOff, type LucideIcon, MicOff, VideoOff } from 'lucide-react';
import { useSettings } from '#core/settings/settings.ts';
import { useTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import { getSoundState } from './tiles.ts';

type PersonMarksProps = { talkKind: TalkKind; connectionId: string | null };

/**
 * Icons that show whether someone is muted or deafened, and whether the user has turned off that person's video. `MutedByYou`
 * shows that the user has muted them.
 */
export function PersonMarks({ talkKind, connectionId }: PersonMarksProps) {
  const id = connectionId ?? '';
  const isMuted = useTalk(talkKind, talk => getSoundState(talk, connectionId).muted);
  const isDeafened = useTalk(talkKind, talk => getSoundState(talk, connectionId).deafened);
  // Either a camera or a screen counts. Without one, there is no video to mark as turned off.
  const isShowing = useTalk(talkKind, talk => !!(talk.videoStreams[id] ?? talk.screenStreams[id]));
  const userId = useTalk(talkKind, talk => talk.peers[id]?.userId) ?? '';
  const isHidden = useSettings(({ hiddenVideoUsers }) => hiddenVideoUsers.includes(userId));
  return (
    <>
      {isDeafened ? (
        <Mark icon={HeadphoneOff} label="Deafened" />
      ) : (
        isMuted && <Mark icon={MicOff} label="Muted" />
      )}
      {isShowing && isHidden && <Mark icon={VideoOff} label="Video turned off by you" />}
    </>
  );
}

/**
 * `aria-hidden` is explicitly false so that screen readers announce the label, since the icon is
 * the only sign of this state.
 */
const Mark = ({ icon: Icon, label }: { icon: LucideIcon; label: string }) => (
  <Icon className="icon-small" role="img" aria-hidden={false} aria-label={label} />
);
