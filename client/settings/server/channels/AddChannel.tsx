import { useState } from 'react';
import type { ChannelType } from '#contract/places/servers.ts';
import { ChannelTypeChoice } from '#parts/ChannelTypeChoice.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { fieldKeys } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import styles from './channels.module.css';

type AddChannelProps = {
  isBusy: boolean;
  /** Tells whether it worked. */
  onCreate(name: string, type: ChannelType): Promise<boolean>;
  onClose(): void;
};

/** Below the channels of the group that the new one comes to. */
export function AddChannel({ isBusy, onCreate, onClose }: AddChannelProps) {
  const [type, setType] = useState<ChannelType>('Text');
  const [name, setName] = useState('');
  const create = async () => {
    const given = name.trim();
    if (given && (await onCreate(given, type))) onClose();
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
