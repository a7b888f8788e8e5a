/*
 * Gathers what is left in the drafts of a chat into one quoted entry, with buttons to copy or save
 * it and to give it up. The drafts come from a shared store, so the entry follows changes there
 * and disappears once nothing is left.
 */
import { useEffect } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { draftsFor, filesIn, isUploading, mediaIn, useDrafts, writtenInField } from '../drafts/drafts.ts';
import { emptyField } from '../drafts/outbox.ts';
import { showDraft } from '../drafts/tellUnsent.ts';
import { Quoted } from './Quoted.tsx';
import styles from './quoted.module.css';
import { SaveWritten } from './SaveWritten.tsx';

/** Stands where there is no field, such as below a channel's table: what was written in it before and not sent. */
export function UnsentHere({ chatId }: { readonly chatId: string }) {
  useEffect(() => showDraft(chatId), [chatId]);
  // What is being sent may arrive yet.
  const left = draftsFor(useDrafts(), chatId).filter(([, { outbox }]) => !outbox.some(isUploading));
  const drafts = left.map(([, draft]) => draft);
  const text = drafts.map(writtenInField).filter(Boolean).join('\n');
  const files = drafts.flatMap(filesIn);
  const media = drafts.flatMap(mediaIn);
  if (!text && files.length + media.length === 0) return null;
  // Goes over the filtered list, so a draft with a running upload is not emptied.
  const giveUp = () => {
    for (const [id] of left) emptyField(id);
  };
  // Media are not among the files to save, so their URLs are added to the copied text, one per
  // line. Without text, `trim` removes the line break left at the start.
  const links = media.map(({ url }) => url);
  return (
    <ul className={styles.here}>
      <Quoted
        picture={media.map(
          ({ id, url, name, type }) => type.startsWith('image/') && <img key={id} src={url} alt={name} />,
        )}
        text={text || [...files, ...media].map(({ name }) => name).join('\n')}
        note="You wrote this here, and it was not sent."
      >
        <SaveWritten text={[text, ...links].join('\n').trim()} files={files} />
        <Button kind="quiet" size="small" onClick={giveUp}>
          Give up
        </Button>
      </Quoted>
    </ul>
  );
}
