/*
 * Collects a name and a type for a new channel and creates it in the given category. The request
 * goes through the organizer's `run`, so it shares the busy state and error display with the other
 * channel changes. On success the form asks its parent to close it; on failure it stays open with
 * the entered text.
 */
import { useState } from 'react';
import type { Channel } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { createChannel } from '#core/servers/serverLists.ts';
import { ChannelTypeChoice } from '#parts/ChannelTypeChoice.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { createFieldKeyHandler } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import styles from './channels.module.css';
import type { Organizer } from './useOrganizer.ts';

type AddChannelProps = {
  organizer: Organizer;
  /** Null for a channel without a category. */
  categoryId: string | null;
  onClose(): void;
};

/** The form for a new channel, shown below the other channels of its group. */
export function AddChannel({ organizer, categoryId, onClose }: AddChannelProps) {
  const { serverId, isBusy, run } = organizer;
  const [name, setName] = useState('');
  const [type, setType] = useState<Channel['type']>('Text');
  // Used only to learn whether this form still exists after the wait. The request itself runs
  // through the organizer.
  const { isMounted } = useAction();
  // The trimmed name is both what gets sent and what decides whether Create is enabled, so spaces
  // alone do not count as a name.
  const entered = name.trim();
  const create = async () => {
    // The key handler of the field calls this directly and bypasses the disabled button, so an
    // empty name has to be stopped here too.
    if (!entered) return;
    const isCreated = await run({ errorText: 'Could not create the channel.' }, () =>
      createChannel(serverId, { name: entered, type, categoryId }),
    );
    // If this form has been closed, `onClose` would close another one that may already be open.
    if (isCreated && isMounted()) onClose();
  };
  return (
    <div className={styles.add}>
      <ChannelTypeChoice type={type} onChange={setType} />
      <Field
        autoFocus
        counted
        size="small"
        aria-label="Channel name"
        placeholder="Channel name"
        maxLength={NAME_MAX_LENGTH}
        value={name}
        onChange={event => setName(event.target.value)}
        onKeyDown={createFieldKeyHandler(() => void create(), onClose)}
      />
      <div className="row">
        <Button size="small" kind="quiet" onClick={onClose}>
          Cancel
        </Button>
        <Button size="small" kind="warm" disabled={isBusy || !entered} onClick={create}>
          Create
        </Button>
      </div>
    </div>
  );
}
