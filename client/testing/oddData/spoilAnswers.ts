import { HubConnection } from '@microsoft/signalr';
import { vi } from 'vitest';
import { wait } from '#core/async.ts';
import { randomItem } from '#rules/random.ts';

/** Paths whose responses stay unchanged: uploads, and everything without which no screen would open at all. */
const UNCHANGED = /^\/api\/(auth|uploads|admin\/(status|unlock))\b/;

type Handler = Parameters<HubConnection['on']>[1];

/** Spoils most records that the page receives from now on: a field is missing, null or an unknown string. */
export function spoilAnswers(random: () => number) {
  const wrappersByEvent = new Map<string, Map<Handler, Handler>>();

  function spoil(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    if (Array.isArray(value)) return value.map(spoil);
    const odd = random() < 0.7 && randomItem(['', ...Object.keys(value)], random());
    const how = randomItem(['unknown', 'null', 'missing'], random());
    // "constructor" catches unsafe lookups, because every object inherits a property with that name.
    // Ids never have such a value.
    const unknown = /id$/i.test(odd || '') ? 'Newer' : randomItem(['Newer', 'constructor'], random());
    return Object.fromEntries(
      Object.entries(value).flatMap(([name, part]) => {
        if (name !== odd) return [[name, spoil(part)]];
        if (how === 'missing') return [];
        return [[name, how === 'unknown' && typeof part === 'string' ? unknown : null]];
      }),
    );
  }

  let openRequests = 0;
  const send = globalThis.fetch;
  vi.stubGlobal('fetch', async (url: string, options?: RequestInit) => {
    openRequests += 1;
    const answer = await send(url, options).finally(() => {
      openRequests -= 1;
    });
    const { pathname } = new URL(url);
    if (answer.status !== 200 || !pathname.startsWith('/api/') || UNCHANGED.test(pathname)) return answer;
    return new Response(JSON.stringify(spoil(await answer.json())));
  });

  const { on, off, invoke } = HubConnection.prototype;
  vi.spyOn(HubConnection.prototype, 'on').mockImplementation(function (
    this: HubConnection,
    name: string,
    handler: Handler,
  ) {
    const wrapper: Handler = (...sent: unknown[]) => handler(...(sent.map(spoil) as never[]));
    const handlers = wrappersByEvent.get(name) ?? new Map();
    wrappersByEvent.set(name, handlers.set(handler, wrapper));
    on.call(this, name, wrapper);
  });
  vi.spyOn(HubConnection.prototype, 'off').mockImplementation(function (
    this: HubConnection,
    name: string,
    handler?: Handler,
  ) {
    const wrapper = handler && wrappersByEvent.get(name)?.get(handler);
    if (!wrapper) return;
    wrappersByEvent.get(name)?.delete(handler);
    off.call(this, name, wrapper);
  });
  vi.spyOn(HubConnection.prototype, 'invoke').mockImplementation(async function (
    this: HubConnection,
    ...call: Parameters<typeof invoke>
  ) {
    return spoil(await invoke.apply(this, call));
  });

  return {
    /** Waits until no requests and imports are pending, up to a limit. */
    async waitUntilIdle() {
      for (let turn = 0; turn < 200; turn += 1) {
        await wait(5);
        await vi.dynamicImportSettled();
        if (openRequests === 0) return;
      }
    },
    /** Sends an event to the page as if it came from the server, with some fields spoiled. */
    sendEvent(name: string, sent: readonly unknown[]) {
      for (const wrapper of wrappersByEvent.get(name)?.values() ?? []) wrapper(...(sent as never[]));
    },
  };
}
