import type { Model, ModelOf } from '#contract/model.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { combineStops, createListeners } from '../listeners.ts';
import { validatePart } from '../records/validatePart.ts';

type AnyEvents<Events> = Record<keyof Events, readonly unknown[]>;

/** Models of the events whose content is stored and shown. Events without a model may contain anything. */
export type EventModels<Events extends AnyEvents<Events>> = {
  readonly [Name in keyof Events]?: ModelOf<NonNullable<Events[Name][0]>>;
};

/** Returns the event's validated content, or null if the event must be ignored. */
export function validateContent<Events extends AnyEvents<Events>, Name extends keyof Events & string>(
  models: EventModels<Events>,
  name: Name,
  sent: Events[Name],
): Events[Name] | null {
  const model: Model | undefined = models[name];
  if (model === undefined) return sent;
  const [content = null, ...others]: readonly unknown[] = sent;
  const valid = validatePart(content, model);
  if (valid !== undefined) return [valid, ...others] as unknown as Events[Name];
  console.warn(`The server sent an odd ${name}.`);
  return null;
}

export type EventHandlers<Events extends AnyEvents<Events>> = {
  readonly [Name in keyof Events]?: (...args: Events[Name]) => void;
};

type Hub<Events extends AnyEvents<Events>> = Pick<TypedHub<unknown, Events>, 'on'>;

/**
 * Creates the subscribe function for one kind of hub. That function adds handlers to a connection, and returns a function
 * that removes them. `validate` checks each event first. The connection itself gets only one handler for each event: with
 * several, the hub's client would wait between them, and the next event could overtake.
 */
export function createEventSubscriber<Events extends AnyEvents<Events>>(
  validate: <Name extends keyof Events & string>(name: Name, sent: Events[Name]) => Events[Name] | null,
): (hub: Hub<Events>, handlers: EventHandlers<Events>) => () => void {
  type Listeners = { readonly [Name in keyof Events]?: ReturnType<typeof createListeners<Events[Name]>> };
  const listeners = new WeakMap<Hub<Events>, Listeners>();

  function getListeners<Name extends keyof Events & string>(hub: Hub<Events>, name: Name) {
    const existing = listeners.get(hub)?.[name];
    if (existing) return existing;
    const all = createListeners<Events[Name]>();
    listeners.set(hub, { ...listeners.get(hub), [name]: all } as Listeners);
    hub.on(name, (...sent) => {
      const content = validate(name, sent);
      if (content) all.emit(...content);
    });
    return all;
  }
  return (hub, handlers) =>
    combineStops(
      (Object.keys(handlers) as (keyof Events & string)[]).map(name => {
        const handler = handlers[name];
        return handler && getListeners(hub, name).add(handler);
      }),
    );
}
