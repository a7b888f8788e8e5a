import { Info, X } from 'lucide-react';
import { useEffect } from 'react';
import { NO_DRAFT, useDrafts, writtenIn } from '#chat/drafts/drafts.ts';
import { type News, tellNews } from '#core/notices/news.ts';
import { useCopied } from '#core/useCopied.ts';
import { raise } from '#core/windowEvents.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import styles from './notices.module.css';

const LASTS_MS = 12_000;

const dismiss = () => tellNews(null);

/** Goes by itself, unless there are words to save first. */
export function NewsToast({ news: { title, text, chatId, isForWords, target } }: { news: News }) {
  const written = useDrafts(drafts => writtenIn((chatId && drafts[chatId]) || NO_DRAFT)).trim();
  const { isCopied, copy } = useCopied();
  const stays = Boolean(written || target);
  useEffect(() => {
    if (stays) return;
    const timer = setTimeout(dismiss, LASTS_MS);
    return () => clearTimeout(timer);
  }, [stays]);
  if (isForWords && !written) return null;
  const open = () => {
    dismiss();
    if (target) raise('quorvel:open-target', target);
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
