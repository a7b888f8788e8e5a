import type { House } from './house.ts';
import { startDueEvents } from './places/events.ts';
import { endEmptyCalls } from './talk/calls.ts';
import { advanceMusic } from './talk/music.ts';
import { remindOfDueMessages } from './talk/savedMessages.ts';
import { postDueMessages } from './talk/scheduled.ts';

/** Does what has become due. The server runs it every second. */
export function tick(house: House, now = Date.now()) {
  postDueMessages(house, now);
  remindOfDueMessages(house, now);
  startDueEvents(house, now);
  endEmptyCalls(house, now);
  advanceMusic(house, now);
}
