import { useState } from 'react';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useSavedMessages } from '../../saved/savedMessages.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import { useCopies } from '../useCopies.ts';
import type { AllChannelsTabProps } from './tabProps.ts';

const load = () => untilAnswered(api.savedMessages);

/** What the user has saved, in all servers. */
export function SavedTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const [removed, setRemoved] = useState<readonly number[]>([]);
  const items = useCopies(load)?.filter(({ id }) => !removed.includes(id));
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
          setRemoved([...removed, message.id]);
        }}
      >
        Remove
      </Button>
    </FoundMessage>
  ));
}
