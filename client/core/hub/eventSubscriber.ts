import type { Model, ModelOf } from '#contract/model.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { combineStops, createListeners } from '../listeners.ts';
import { validatePart } from '../records/validatePart.ts';

type AnyEvents<Events> = Record<keyof Events, readonly unknown[]>;

/** Models of the events whose content is stored and shown. Events that are not named may carry anything. */
export type EventModels<Events extends AnyEvents<Events>> = {
  readonly [Name in keyof Events]?: ModelOf<NonNullable<Events[Name][0]>>;
};

/** What an event carries, for those who rely on its shape. Null for one that is to be passed over. */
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
 * Makes the function that adds handlers to a connection of one kind of hub, and gives another that removes them. `valid` checks
 * each event first. The connection itself gets one handler for each event, however many there are: between several, the hub's
 * client waits, and the next event would overtake.
 */
export function createEventSubscriber<Events extends AnyEvents<Events>>(
  valid: <Name extends keyof Events & string>(name: Name, sent: Events[Name]) => Events[Name] | null,
): (hub: Hub<Events>, handlers: EventHandlers<Events>) => () => void {
  type Heard = { readonly [Name in keyof Events]?: ReturnType<typeof createListeners<Events[Name]>> };
  const heard = new WeakMap<Hub<Events>, Heard>();

  function listenersOf<Name extends keyof Events & string>(hub: Hub<Events>, name: Name) {
    const known = heard.get(hub)?.[name];
    if (known) return known;
    const all = createListeners<Events[Name]>();
    heard.set(hub, { ...heard.get(hub), [name]: all } as Heard);
    hub.on(name, (...sent) => {
      const content = valid(name, sent);
      if (content) all.call(...content);
    });
    return all;
  }
  return (hub, handlers) =>
    combineStops(
      (Object.keys(handlers) as (keyof Events & string)[]).map(name => {
        const handler = handlers[name];
        return handler && listenersOf(hub, name).add(handler);
      }),
    );
}
