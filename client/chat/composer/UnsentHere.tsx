import { useEffect } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { draftsFor, filesIn, useDrafts, writtenInField } from '../drafts/drafts.ts';
import { showDraft } from '../drafts/tellUnsent.ts';
import { emptyField } from '../drafts/words.ts';
import { Quoted } from './Quoted.tsx';
import styles from './quoted.module.css';
import { SaveWritten } from './SaveWritten.tsx';

/** Stands where there is no field, such as below a channel's table: what was written in it before and not sent. */
export function UnsentHere({ chatId }: { readonly chatId: string }) {
  useEffect(() => showDraft(chatId), [chatId]);
  // What is being sent may arrive yet.
  const drafts = draftsFor(useDrafts(), chatId).filter(({ uploads }) => uploads === 0);
  const text = drafts.map(writtenInField).filter(Boolean).join('\n');
  const files = drafts.flatMap(filesIn);
  if (!text && files.length === 0) return null;
  return (
    <ul className={styles.here}>
      <Quoted
        text={text || files.map(({ name }) => name).join('\n')}
        note="You wrote this here, and it was not sent."
      >
        <SaveWritten text={text} files={files} />
        <Button kind="quiet" size="small" onClick={() => emptyField(chatId)}>
          Give up
        </Button>
      </Quoted>
    </ul>
  );
}
