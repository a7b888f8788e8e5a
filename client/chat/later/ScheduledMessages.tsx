import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useConversation } from '../conversationContext.ts';
import type { ScheduledListProps } from './ScheduledList.tsx';
import { useScheduledMessages } from './scheduled.ts';

const ScheduledList = lazyComponent(() => import('./ScheduledList.tsx'));

/** The conversation's scheduled messages. Most conversations have none, so the list only loads when needed. */
export function ScheduledMessages({ onWrite }: Pick<ScheduledListProps, 'onWrite'>) {
  const items = useScheduledMessages(useConversation());
  return items.length > 0 && <ScheduledList items={items} onWrite={onWrite} />;
}
