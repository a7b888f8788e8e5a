/*
 * Shows a piece of news and, if it names a chat, offers to rescue what is still unsent there. The
 * drafts of that chat are gathered on each render into one text and one list of files. Together
 * with the target, they decide whether the toast stays or a timer ends it. The timer only clears
 * the news, while Open and Dismiss may also discard the drafts.
 */
import { Info, X } from 'lucide-react';
import { useEffect } from 'react';
import { discardDrafts, draftsFor, filesIn, useDrafts, writtenIn } from '#chat/drafts/drafts.ts';
import { saveObject } from '#chat/photo/downloadMedia.ts';
import { type News, tellNews } from '#core/notifications/news.ts';
import { useCopied } from '#core/useCopied.ts';
import { raise } from '#core/windowEvents.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import { isLost } from './lostChats.ts';
import styles from './notices.module.css';

const LASTS_MS = 12_000;

/** Goes by itself, unless there are words or files to save first. */
export function NewsToast({ news: { title, text, chatId, target } }: { news: News }) {
  const drafts = useDrafts();
  const left = chatId ? draftsFor(drafts, chatId) : [];
  // Drafts without text are dropped before joining, so they leave no blank lines. If none has
  // text, the result is empty and doesn't keep the toast open.
  const written = left.map(writtenIn).filter(Boolean).join('\n');
  const files = left.flatMap(filesIn);
  const { isCopied, copy } = useCopied();
  const stays = Boolean(written || files.length > 0 || target);
  // Runs again when stays changes: a draft that appears cancels the countdown, and once nothing is
  // left to save, a full 12 seconds begin.
  useEffect(() => {
    if (stays) return;
    const timer = setTimeout(tellNews, LASTS_MS, null);
    return () => clearTimeout(timer);
  }, [stays]);
  const dismiss = () => {
    tellNews(null);
    // Who wanted them has saved them. In a channel that is back, they still stand in their fields.
    if (chatId && isLost(chatId)) discardDrafts(chatId);
  };
  const open = () => {
    dismiss();
    if (target) raise('quorvel:open-target', target);
  };
  const save = () => {
    // A name without a dot has no extension, so the file's own name is used: "notes" with a file
    // called "notes.txt" is saved as "notes.txt".
    for (const { url, name, file } of files) saveObject(url, name.includes('.') ? name : file.name);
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
      lasts={stays ? undefined : LASTS_MS}
      actions={
        stays && (
          <>
            {target && (
              <Button size="small" kind="warm" onClick={open}>
                Open
              </Button>
            )}
            {written && !target && (
              <Button size="small" kind="warm" onClick={() => copy(written)}>
                {isCopied ? 'Copied!' : 'Copy what you wrote'}
              </Button>
            )}
            {files.length > 0 && (
              <Button size="small" kind="warm" onClick={save}>
                {files.length === 1 ? 'Save your file' : `Save your ${files.length} files`}
              </Button>
            )}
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
