/*
 * Shows below a message whether others have read it: a plain "Sent" without receipts, otherwise a
 * button with a few faces that opens the full list of readers. The receipts supply the ids and
 * names, and `people` adds the picture and color. Repeated receipts of one person are merged
 * first, so the faces, the number and the list agree.
 */
import { Check, CheckCheck } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { ReadReceiptEntry } from '#contract/chat/messages.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { joinNames } from '#core/text/format.ts';
import { Popover } from '#ui/layers/Popover.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import type { People } from '../people.ts';
import styles from './receipts.module.css';

/**
 * Further readers are only counted: with five, the button shows three faces and +2.
 */
const MAX_FACES = 3;

type ReadReceiptProps = {
  readonly readers: readonly ReadReceiptEntry[];
  readonly people: People;
};

export function ReadReceipt({ readers, people }: ReadReceiptProps) {
  // The pressed button while the list is open, otherwise null. It serves both as the open state
  // and as the element that the popover is placed at.
  const [openAt, setOpenAt] = useState<Element | null>(null);
  // Each person once, in the order of their first receipt.
  const seenBy = useMemo(() => [...new Map(readers.map(one => [one.userId, one])).values()], [readers]);
  // Also the case before any receipts have loaded, since the store then gives an empty list.
  if (seenBy.length === 0) {
    return (
      <span
        className={styles.receipt}
        role="img"
        aria-live="off"
        aria-label="Sent, no read receipts yet"
        data-tip="Sent · no read receipts yet"
      >
        <Check className="icon-tiny" /> Sent
      </span>
    );
  }
  // If a person has several receipts, the name comes from the last one, although their place in
  // the order comes from the first. A `Map` keeps a key's position when its value is replaced.
  const names = joinNames(seenBy.map(({ displayName }) => displayName));
  return (
    <>
      <button
        type="button"
        className={styles.receipt}
        // Not announced, because screen readers would read out the receipt after each message.
        aria-live="off"
        aria-label={`Read by ${names}`}
        aria-expanded={openAt !== null}
        data-tip={`Seen by ${names}`}
        onClick={({ currentTarget }) => setOpenAt(openAt ? null : currentTarget)}
      >
        <CheckCheck className="icon-tiny" /> Seen
        <span className="faces">
          {seenBy.slice(0, MAX_FACES).map(reader => (
            <ReceiptFace key={reader.userId} reader={reader} people={people} size={18} />
          ))}
        </span>
        {seenBy.length > MAX_FACES && `+${seenBy.length - MAX_FACES}`}
      </button>
      {openAt && (
        <Popover
          at={openAt}
          label="Message readers"
          className={styles.readers}
          placement={{ gap: 8, align: 'start', side: 'above' }}
          onClose={() => setOpenAt(null)}
        >
          <h3>Seen by</h3>
          <ul>
            {seenBy.map(reader => (
              <li key={reader.userId}>
                <ReceiptFace reader={reader} people={people} size={24} />
                {reader.displayName}
              </li>
            ))}
          </ul>
        </Popover>
      )}
    </>
  );
}

type ReceiptFaceProps = Pick<ReadReceiptProps, 'people'> & {
  readonly reader: ReadReceiptEntry;
  readonly size: number;
};

function ReceiptFace({ reader, people, size }: ReceiptFaceProps) {
  // The reader may be missing from `people`. The face then still has the name from the receipt,
  // but no picture or color.
  const person = people.get(reader.userId);
  return (
    <Avatar
      name={reader.displayName.trim()}
      src={person?.avatarUrl && getMediaUrl(person.avatarUrl)}
      color={person?.accentColor}
      size={size}
    />
  );
}
