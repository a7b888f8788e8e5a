import type { Like, Model } from '#contract/like.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { together } from '../listeners.ts';
import { validPart } from '../validPart.ts';

type AnyEvents<Events> = Record<keyof Events, readonly unknown[]>;

/** What the events carry whose content is kept as it is and shown. Whatever is not named may carry anything. */
export type EventModels<Events extends AnyEvents<Events>> = {
  readonly [Name in keyof Events]?: Like<NonNullable<Events[Name][0]>>;
};

/** What an event carries, for those who rely on its shape. Null for one that is to be passed over. */
export function validContent<Events extends AnyEvents<Events>, Name extends keyof Events & string>(
  models: EventModels<Events>,
  name: Name,
  sent: Events[Name],
): Events[Name] | null {
  const model: Model | undefined = models[name];
  if (model === undefined) return sent;
  const [content = null, ...others]: readonly unknown[] = sent;
  const valid = validPart(content, model);
  if (valid !== undefined) return [valid, ...others] as unknown as Events[Name];
  console.warn(`The server sent an odd ${name}.`);
  return null;
}

export type EventHandlers<Events extends AnyEvents<Events>> = {
  readonly [Name in keyof Events]?: (...args: Events[Name]) => void;
};

/** Hears these events of a hub, as far as `valid` lets them through. Gives the function that ends it. */
export function hearEvents<Events extends AnyEvents<Events>>(
  hub: Pick<TypedHub<unknown, Events>, 'on' | 'off'>,
  valid: <Name extends keyof Events & string>(name: Name, sent: Events[Name]) => Events[Name] | null,
  handlers: EventHandlers<Events>,
): () => void {
  function add<Name extends keyof Events & string>(name: Name): (() => void) | undefined {
    const handler = handlers[name];
    if (!handler) return undefined;
    const hear = (...sent: Events[Name]) => {
      const content = valid(name, sent);
      if (content) handler(...content);
    };
    hub.on(name, hear);
    return () => hub.off(name, hear);
  }
  return together((Object.keys(handlers) as (keyof Events & string)[]).map(add));
}
