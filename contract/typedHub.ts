import type { HubConnection, HubConnectionState } from '@microsoft/signalr';

/** What a method of a hub is called with. */
export type Arguments<Method> = Method extends (...args: infer Args) => unknown ? Args : never;
type Answer<Method> = Method extends (...args: never) => infer Result ? Result : never;

/** A hub connection that knows, from the contract, what can be asked of its hub and what the hub tells. */
export type TypedHub<Methods, Events extends Record<keyof Events, readonly unknown[]>> = Pick<
  HubConnection,
  'baseUrl' | 'connectionId' | 'start' | 'stop' | 'onreconnecting' | 'onreconnected' | 'onclose'
> & {
  readonly state: `${HubConnectionState}`;
  invoke<Name extends keyof Methods & string>(
    name: Name,
    ...args: Arguments<Methods[Name]>
  ): Promise<Answer<Methods[Name]>>;
  on<Name extends keyof Events & string>(name: Name, listener: (...args: Events[Name]) => void): void;
  off<Name extends keyof Events & string>(name: Name, listener: (...args: Events[Name]) => void): void;
};
