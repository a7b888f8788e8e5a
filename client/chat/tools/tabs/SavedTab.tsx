import { useState } from 'react';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { useSavedMessages } from '../../saved/savedMessages.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import { useCopies } from '../useCopies.ts';
import type { AllChannelsTabProps } from './tabProps.ts';

const load = (onFailure: () => void) => untilAnswered(api.savedMessages, onFailure);

/** What the user has saved, in all servers. */
export function SavedTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const [removed, setRemoved] = useState<readonly number[]>([]);
  const saved = useCopies(load, 'Could not load your saved messages.');
  const show = (message: ChannelMessage) => (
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
  );
  return (
    <Loaded
      from={{ ...saved, data: saved.data?.filter(({ id }) => !removed.includes(id)) }}
      loading={<p className={styles.waiting}>Loading…</p>}
      empty={
        <p className={styles.waiting}>Nothing saved yet. Open a message’s ⋯ menu and choose Save message.</p>
      }
    >
      {messages => messages.map(show)}
    </Loaded>
  );
}
