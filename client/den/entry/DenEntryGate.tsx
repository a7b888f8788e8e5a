import { type ReactNode, useEffect, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import door from './door.webp';
import styles from './gate.module.css';
import { type DenEntry, requestEntry } from './requestEntry.ts';

type DenEntryGateProps = {
  readonly ownerId: string;
  readonly ownerName: string;
  onClose(): void;
  /** The den, shown while the visitor is allowed in. */
  readonly children: ReactNode;
};

const NOT_ASKED: DenEntry = { request: null, error: '' };

/** Returns the text that describes the request, and whether the owner may still answer it. */
function getStatus({ request, error }: DenEntry): { readonly text: string; readonly isWaiting: boolean } {
  if (error) return { text: error, isWaiting: false };
  if (request?.status === 'denied') return { text: 'The owner declined this visit.', isWaiting: false };
  if (request?.status === 'cancelled')
    return { text: 'This visit has ended. Ask to enter again.', isWaiting: false };
  const text = request
    ? 'Waiting for the owner to approve your visit...'
    : 'Asking the owner to let you in...';
  return { text, isWaiting: true };
}

/** Keeps visitors outside a den until its owner lets them in, and again when the visit ends. */
export default function DenEntryGate({ ownerId, ownerName, onClose, children }: DenEntryGateProps) {
  const [attempt, setAttempt] = useState(0);
  const [entry, setEntry] = useState(NOT_ASKED);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt sends a new request
  useEffect(() => {
    setEntry(NOT_ASKED);
    return requestEntry(ownerId, setEntry);
  }, [ownerId, attempt]);
  if (entry.request?.status === 'approved' && !entry.error) return children;

  const { text, isWaiting } = getStatus(entry);
  return (
    <div className={`stage ${styles.outside}`}>
      <Dialog
        title={
          <>
            <bdi>{ownerName}</bdi>'s room
          </>
        }
        label="Ask to enter room"
        className={styles.gate}
        above={<img src={door} alt="" />}
        onClose={onClose}
        actions={
          isWaiting ? (
            // The key makes this a new button, so that it takes the focus from "Ask again".
            <Button key="waiting" autoFocus onClick={onClose}>
              Cancel request
            </Button>
          ) : (
            <>
              <Button autoFocus onClick={onClose}>
                Close
              </Button>
              <Button kind="primary" onClick={() => setAttempt(attempt + 1)}>
                Ask again
              </Button>
            </>
          )
        }
      >
        <p className={styles.state} role={isWaiting ? 'status' : 'alert'}>
          {isWaiting && (
            <span className={styles.dots} aria-hidden="true">
              <i />
              <i />
              <i />
            </span>
          )}
          {text}
        </p>
        <p className="hint">Every visit needs approval. An invite link is not permanent access.</p>
      </Dialog>
    </div>
  );
}
