import { Info, X } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { SaveUnsent } from '#chat/composer/SaveUnsent.tsx';
import { useDrafts } from '#chat/drafts/drafts.ts';
import { discardDrafts } from '#chat/drafts/outbox.ts';
import { showToast, type ToastMessage } from '#core/notifications/toastMessage.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import { dismissLostChat, getUnsentTexts, isChannelLost } from './lostChats.ts';
import styles from './notices.module.css';

const DURATION_MS = 12_000;

/** A toast that closes by itself, unless there is still something to open or save. */
export function MessageToast({ news: { title, text, chatId, target } }: { news: ToastMessage }) {
  const { text: written, files } = getUnsentTexts(useDrafts(), chatId ?? '');
  const fileIds = files.map(({ id }) => id).join();
  /** The text that was copied and the files that were saved. */
  const [copied, setCopied] = useState('');
  const [saved, setSaved] = useState('');
  const hasActions = Boolean(written || fileIds || target);
  const isPermanent = written !== copied || fileIds !== saved || target !== undefined;
  const end = useEffectEvent(() => {
    // Keep the texts and files in their fields, because the channel may become available again.
    if (chatId) dismissLostChat(chatId);
    showToast(null);
  });
  useEffect(() => {
    if (isPermanent) return;
    const timer = setTimeout(() => end(), DURATION_MS);
    return () => clearTimeout(timer);
  }, [isPermanent]);
  const dismiss = () => {
    // The user has had the chance to save everything, so discard it if the channel is certainly gone. Otherwise,
    // everything stays in its fields.
    if (chatId && isChannelLost(chatId)) discardDrafts(chatId);
    else if (chatId) dismissLostChat(chatId);
    showToast(null);
  };
  const open = () => {
    dismiss();
    if (target) emitWindowEvent('quorvel:open-target', target);
  };
  return (
    <Toast
      picture={
        <span className={styles.sign} aria-hidden="true">
          <Info />
        </span>
      }
      title={title}
      text={text}
      durationMs={isPermanent ? undefined : DURATION_MS}
      actions={
        hasActions && (
          <>
            {target && (
              <Button size="small" kind="warm" onClick={open}>
                Open
              </Button>
            )}
            <SaveUnsent
              text={written}
              files={files}
              onCopied={() => setCopied(written)}
              onSaved={() => setSaved(fileIds)}
            />
          </>
        )
      }
      end={
        <IconButton label="Dismiss" onClick={dismiss}>
          <X />
        </IconButton>
      }
    />
  );
}
