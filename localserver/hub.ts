/*
 * Holds the set of chat connections and passes events on to them. The three methods walk the same
 * set and differ in whom they pick: certain users, everyone, or clients that joined a channel.
 * Nothing here adds or removes connections; that is up to the code that holds the hub.
 */
import type { ChatHubEvents } from '../contract/chatHub.ts';

export type Connection = {
  readonly userId: string;
  readonly onPhone: boolean;
  readonly joinedChannels: Set<string>;
  readonly tell: <Event extends keyof ChatHubEvents>(event: Event, ...args: ChatHubEvents[Event]) => void;
};

/** Who is connected to `/hubs/chat`, and how to reach them. A person may be connected several times. */
export class Hub {
  readonly connections = new Set<Connection>();

  tellPeople<Event extends keyof ChatHubEvents>(
    userIds: Iterable<string>,
    event: Event,
    ...args: ChatHubEvents[Event]
  ) {
    // An id given twice still gets the event just once per connection.
    const wanted = new Set(userIds);
    for (const connection of this.connections) {
      if (wanted.has(connection.userId)) connection.tell(event, ...args);
    }
  }

  tellEveryone<Event extends keyof ChatHubEvents>(event: Event, ...args: ChatHubEvents[Event]) {
    for (const connection of this.connections) connection.tell(event, ...args);
  }

  tellChannel<Event extends keyof ChatHubEvents>(
    channelId: string,
    event: Event,
    ...args: ChatHubEvents[Event]
  ) {
    for (const connection of this.connections) {
      if (connection.joinedChannels.has(channelId)) connection.tell(event, ...args);
    }
  }
}
