import { useEffect } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import {
  getDraftsOfChat,
  getUnsentFieldText,
  getUnsentFiles,
  getUnsentMedia,
  isUploading,
  useDrafts,
} from '../drafts/drafts.ts';
import { discardUnsent } from '../drafts/outbox.ts';
import { markDraftVisible } from '../drafts/unsentNotice.ts';
import { OutgoingText } from './OutgoingText.tsx';
import styles from './outgoingText.module.css';
import { SaveUnsent } from './SaveUnsent.tsx';

/** Shows unsent text and files where there is no field any more, such as below a channel's table. */
export function UnsentDraft({ chatId }: { readonly chatId: string }) {
  useEffect(() => markDraftVisible(chatId), [chatId]);
  // Leaves out drafts with a file that is still being uploaded, because its message may still arrive.
  const left = getDraftsOfChat(useDrafts(), chatId).filter(([, { outbox }]) => !outbox.some(isUploading));
  const drafts = left.map(([, draft]) => draft);
  const text = drafts.map(getUnsentFieldText).filter(Boolean).join('\n');
  const files = drafts.flatMap(getUnsentFiles);
  const media = drafts.flatMap(getUnsentMedia);
  if (!text && files.length + media.length === 0) return null;
  const discard = () => {
    for (const [id] of left) discardUnsent(id);
  };
  const links = media.map(({ url }) => url);
  return (
    <ul className={styles.here}>
      <OutgoingText
        picture={media.map(
          ({ id, url, name, type }) => type.startsWith('image/') && <img key={id} src={url} alt={name} />,
        )}
        text={text || [...files, ...media].map(({ name }) => name).join('\n')}
        note="This was never sent."
      >
        <SaveUnsent text={[text, ...links].join('\n').trim()} files={files} />
        <Button kind="quiet" size="small" onClick={discard}>
          Discard
        </Button>
      </OutgoingText>
    </ul>
  );
}
