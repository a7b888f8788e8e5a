import { lazyComponent } from '#core/lazyComponent.ts';
import { useConversation } from '../conversationContext.ts';
import type { ScheduledListProps } from './ScheduledList.tsx';
import { useScheduledMessages } from './scheduled.ts';

const ScheduledList = lazyComponent(() => import('./ScheduledList.tsx'));

/** What waits to be sent in the conversation around it. Mostly there is nothing. */
export function ScheduledMessages({ onWrite }: Pick<ScheduledListProps, 'onWrite'>) {
  const items = useScheduledMessages(useConversation());
  return items.length > 0 && <ScheduledList items={items} onWrite={onWrite} />;
}
