import { useAction } from '#core/asking/useAction.ts';
import type { NewChannel } from '#core/servers/serverLists.ts';
import { ChannelTypeChoice } from '#parts/ChannelTypeChoice.tsx';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { fieldKeys } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import styles from './channels.module.css';
import type { Organizer } from './useOrganizer.ts';

type AddChannelProps = {
  organizer: Organizer;
  /** Null for none. */
  categoryId: string | null;
  onClose(): void;
};

/** Below the channels of the group that the new one comes to. */
export function AddChannel({ organizer, categoryId, onClose }: AddChannelProps) {
  const channel = useEdit<NewChannel>(`new channel in ${organizer.serverId} ${categoryId}`, {
    name: '',
    type: 'Text',
    categoryId,
  });
  const { fields, edit } = channel;
  const { name, type } = fields;
  const { isThere } = useAction();
  const create = async () => {
    // Another form for a new channel may be open by then.
    if (name.trim() && (await organizer.createChannel(channel)) && isThere()) onClose();
  };
  return (
    <div className={styles.add}>
      <ChannelTypeChoice type={type} onChange={chosen => edit({ type: chosen })} />
      <Field
        autoFocus
        counted
        size="small"
        aria-label="Channel name"
        placeholder="Channel name"
        maxLength={NAME_MAX_LENGTH}
        value={name}
        onChange={event => edit({ name: event.target.value })}
        onKeyDown={fieldKeys(() => void create(), onClose)}
      />
      <div className="row">
        <Button size="small" kind="quiet" onClick={onClose}>
          Cancel
        </Button>
        <Button
          size="small"
          kind="warm"
          disabled={!name.trim()}
          busy={organizer.isBusy && 'Create'}
          onClick={create}
        >
          Create
        </Button>
      </div>
    </div>
  );
}
