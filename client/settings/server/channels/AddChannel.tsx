import type { Channel } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { createChannel } from '#core/servers/serverLists.ts';
import { ChannelTypeChoice } from '#parts/ChannelTypeChoice.tsx';
import { useSendField } from '#parts/forms/useSendField.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { createFieldKeyHandler } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import styles from './channels.module.css';
import type { Organizer } from './useOrganizer.ts';

type NewChannel = { readonly text: string; readonly type: Channel['type'] };

type AddChannelProps = {
  organizer: Organizer;
  /** Null for a channel without a category. */
  categoryId: string | null;
  onClose(): void;
};

/** The form for a new channel, shown below the other channels of its group. */
export function AddChannel({ organizer, categoryId, onClose }: AddChannelProps) {
  const { serverId, run } = organizer;
  const start: NewChannel = { text: '', type: 'Text' };
  const { fields, isEmpty, isSending, edit, quote, submit } = useSendField(
    `new channel in ${serverId} ${categoryId}`,
    start,
    {
      run,
      press: ({ text }) => ({ actionName: `Creating “${text.trim()}”` }),
      send: ({ text, type }) => createChannel(serverId, { name: text.trim(), type, categoryId }),
      next: ({ type }) => ({ text: '', type }),
    },
  );
  const { isMounted } = useAction();
  const create = async () => {
    // If this form has been closed, `onClose` would close another one that may already be open.
    if ((await submit()) && isMounted()) onClose();
  };
  return (
    <div className={styles.add}>
      <ChannelTypeChoice type={fields.type} onChange={chosen => edit({ type: chosen })} />
      <Field
        autoFocus
        counted
        size="small"
        aria-label="Channel name"
        placeholder="Channel name"
        maxLength={NAME_MAX_LENGTH}
        hint={quote}
        value={fields.text}
        onChange={event => edit({ text: event.target.value })}
        onKeyDown={createFieldKeyHandler(() => void create(), onClose)}
      />
      <div className="row">
        <Button size="small" kind="quiet" onClick={onClose}>
          Cancel
        </Button>
        <Button
          size="small"
          kind="warm"
          disabled={isEmpty && !isSending}
          busy={isSending && 'Create'}
          onClick={create}
        >
          Create
        </Button>
      </div>
    </div>
  );
}
