import type { ServerEvent } from '#contract/places/events.ts';

/** The event that goes on, else the one that begins next. */
export function featuredEvent(events: readonly ServerEvent[]): ServerEvent | undefined {
  const scheduled = events
    .filter(({ status }) => status === 'Scheduled')
    .sort((a, b) => Date.parse(a.startTime) - Date.parse(b.startTime));
  return events.find(({ status }) => status === 'Active') ?? scheduled[0];
}
