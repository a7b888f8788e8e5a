type AnyEvents<Events> = Record<keyof Events, readonly unknown[]>;

/** Tells one client an event of its hub. */
export type Tell<Events extends AnyEvents<Events>> = <Event extends keyof Events & string>(
  event: Event,
  ...args: Events[Event]
) => void;

/** One client of a hub. What a hub keeps of it besides ends with the connection. */
export type Client<Events extends AnyEvents<Events>> = {
  readonly id: string;
  readonly userId: string;
  readonly tell: Tell<Events>;
};

/** Who is connected, and how to reach them. A person may be connected several times. */
export class Hub<Events extends AnyEvents<Events>, Connection extends Client<Events>> {
  readonly connections = new Set<Connection>();

  tellPeople<Event extends keyof Events & string>(
    userIds: Iterable<string>,
    event: Event,
    ...args: Events[Event]
  ) {
    const wanted = new Set(userIds);
    for (const { userId, tell } of this.connections) {
      if (wanted.has(userId)) tell(event, ...args);
    }
  }

  tellEveryone<Event extends keyof Events & string>(event: Event, ...args: Events[Event]) {
    for (const { tell } of this.connections) tell(event, ...args);
  }
}
