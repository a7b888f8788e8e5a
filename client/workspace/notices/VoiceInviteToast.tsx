/*
 * Shows who invites the user to which voice channel and passes the answer straight to the voice
 * invite store; it sets no timer of its own.
 */
import { Volume2 } from 'lucide-react';
import type { VoiceInvite } from '#contract/talk/calls.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import styles from './notices.module.css';

/** Stays until it is answered. */
export function VoiceInviteToast({ invite: { from, channelName } }: { invite: VoiceInvite }) {
  // Reads the actions without subscribing, so changes in the store don't render this toast again.
  // What it displays comes from the invite prop alone.
  const { accept, dismiss } = useVoiceInvites.getState();
  return (
    <Toast
      picture={<HomeFace person={from} size={44} />}
      title={`${from.displayName} invited you to ${channelName}`}
      text={
        <span className={styles.kind}>
          <Volume2 className="xs" /> Voice invite
        </span>
      }
      actions={
        <>
          <Button size="sm" kind="quiet" onClick={dismiss}>
            Dismiss
          </Button>
          <Button size="sm" kind="primary" onClick={accept}>
            Join
          </Button>
        </>
      }
    />
  );
}
