import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useSavedMessages } from '../../saved/savedMessages.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import type { AllChannelsTabProps } from './tabProps.ts';
import { useOwnList } from './useOwnList.ts';

/** What the user has saved, in all servers. */
export function SavedTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const { items, forget } = useOwnList(api.savedMessages);
  if (!items) return <p className={styles.waiting}>Loading…</p>;
  if (items.length === 0) {
    return (
      <p className={styles.waiting}>Nothing saved yet. Open a message’s ⋯ menu and choose Save message.</p>
    );
  }
  return items.map(message => (
    <FoundMessage
      key={message.id}
      message={message}
      channelName={channelNames.get(message.channelId)}
      people={people}
      onJump={() => onJump(message)}
    >
      <Button
        kind="quiet"
        size="small"
        onClick={() => {
          void useSavedMessages.getState().setSaved(message.id, false);
          forget(message);
        }}
      >
        Remove
      </Button>
    </FoundMessage>
  ));
}
