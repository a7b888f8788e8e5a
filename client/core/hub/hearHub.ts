import type { ChatHubEvents } from '#contract/chatHub.ts';
import { together } from '../listeners.ts';
import { getHub } from './chatHub.ts';
import { validEvent } from './validEvent.ts';

type Handlers = { readonly [Name in keyof ChatHubEvents]?: (...args: ChatHubEvents[Name]) => void };

/** Hears these events of the page's hub. Gives the function that ends it. */
export function hearHub(handlers: Handlers): () => void {
  const hub = getHub();
  function add<Name extends keyof ChatHubEvents>(name: Name): (() => void) | undefined {
    const handler: Handlers[Name] = handlers[name];
    if (!handler) return undefined;
    const hear = (...sent: ChatHubEvents[Name]) => {
      const valid = validEvent(name, sent);
      if (valid) handler(...valid);
    };
    hub.on(name, hear);
    return () => hub.off(name, hear);
  }
  return together((Object.keys(handlers) as (keyof ChatHubEvents)[]).map(add));
}
