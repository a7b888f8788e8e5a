import { useState } from 'react';
import type { NewChannel } from '#core/servers/serverLists.ts';
import { ChannelTypeChoice } from '#parts/ChannelTypeChoice.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { fieldKeys } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import styles from './channels.module.css';

type AddChannelProps = {
  isBusy: boolean;
  /** Tells whether it worked. */
  onCreate(channel: NewChannel): Promise<boolean>;
  onClose(): void;
};

/** Below the channels of the group that the new one comes to. */
export function AddChannel({ isBusy, onCreate, onClose }: AddChannelProps) {
  const [channel, setChannel] = useState<NewChannel>({ name: '', type: 'Text' });
  const { name, type } = channel;
  const create = async () => {
    if (name.trim() && (await onCreate(channel))) onClose();
  };
  return (
    <div className={styles.add}>
      <ChannelTypeChoice type={type} onChange={chosen => setChannel({ name, type: chosen })} />
      <Field
        autoFocus
        counted
        size="small"
        aria-label="Channel name"
        placeholder="Channel name"
        maxLength={NAME_MAX_LENGTH}
        value={name}
        onChange={event => setChannel({ name: event.target.value, type })}
        onKeyDown={fieldKeys(() => void create(), onClose)}
      />
      <div className="row">
        <Button size="small" kind="quiet" onClick={onClose}>
          Cancel
        </Button>
        <Button size="small" kind="warm" disabled={!name.trim()} busy={isBusy && 'Create'} onClick={create}>
          Create
        </Button>
      </div>
    </div>
  );
}
