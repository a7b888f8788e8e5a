type AnyEvents<Events> = Record<keyof Events, readonly unknown[]>;

/** Sends one client an event of its hub. */
export type SendEvent<Events extends AnyEvents<Events>> = <Event extends keyof Events & string>(
  event: Event,
  ...args: Events[Event]
) => void;

/** One client of a hub. Hubs add more fields, which are lost when the connection ends. */
export type Client<Events extends AnyEvents<Events>> = {
  readonly id: string;
  readonly userId: string;
  readonly send: SendEvent<Events>;
};

/** The connected clients, and how to reach them. A person can be connected several times. */
export class Hub<Events extends AnyEvents<Events>, Connection extends Client<Events>> {
  readonly connections = new Set<Connection>();

  sendToPeople<Event extends keyof Events & string>(
    userIds: Iterable<string>,
    event: Event,
    ...args: Events[Event]
  ) {
    const wanted = new Set(userIds);
    for (const { userId, send } of this.connections) {
      if (wanted.has(userId)) send(event, ...args);
    }
  }

  sendToEveryone<Event extends keyof Events & string>(event: Event, ...args: Events[Event]) {
    for (const { send } of this.connections) send(event, ...args);
  }
}
