/*
 * Lists the messages the user has saved in different channels, each with a button that takes it
 * off the list. The fetched list stays as it is, and removed ids are filtered out on render.
 * Removing goes through the saved messages store instead of calling the api here.
 */
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useSavedMessages } from '../../saved/savedMessages.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import { useRemovals } from '../useRemovals.ts';
import type { AllChannelsTabProps } from './tabProps.ts';

export function SavedTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  // Keyed by message id, which is a number.
  const { isRemoved, errorOf, remove } = useRemovals<number>('Could not remove the message from Saved.');
  const saved = useLoaded('saved', {
    load: () => api.savedMessages(),
    getErrorText: () => 'Could not load your saved messages.',
  });
  // The store is read with getState at the moment of the click, so the tab does not subscribe to
  // it. If setSaved rejects, the message returns with the reason below its button.
  const show = (message: ChannelMessage) => {
    const error = errorOf(message.id);
    return (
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
          onClick={() => remove(message.id, () => useSavedMessages.getState().setSaved(message.id, false))}
        >
          Remove
        </Button>
        {error && <OutcomeLine text={error} isError />}
      </FoundMessage>
    );
  };
  // With messages 4 and 7 loaded and 7 just removed, only 4 is passed on. Removing the last one
  // leaves an empty list.
  return (
    <Loaded
      from={{ ...saved, data: saved.data?.filter(({ id }) => !isRemoved(id)) }}
      loading={<p className={styles.waiting}>Loading…</p>}
      empty={
        <p className={styles.waiting}>Nothing saved yet. Open a message’s ⋯ menu and choose Save message.</p>
      }
    >
      {messages => messages.map(show)}
    </Loaded>
  );
}
