/*
 * Types only, erased at runtime. A hub's method signatures fix the parameters and the promised
 * result of `invoke`, and its event tuples fix the parameters of the listeners.
 */
import type { HubConnection, HubConnectionState } from '@microsoft/signalr';

export type Arguments<Method> = Method extends (...args: infer Args) => unknown ? Args : never;
type Answer<Method> = Method extends (...args: never) => infer Result ? Result : never;

/** A hub connection with typed methods and events. */
export type TypedHub<Methods, Events extends Record<keyof Events, readonly unknown[]>> = Pick<
  HubConnection,
  'connectionId' | 'start' | 'stop' | 'onreconnecting' | 'onreconnected' | 'onclose'
> & {
  /**
   * The template literal turns the enum into its string values, so callers can compare with
   * `'Connected'` without importing the enum.
   */
  readonly state: `${HubConnectionState}`;
  invoke<Name extends keyof Methods & string>(
    name: Name,
    ...args: Arguments<Methods[Name]>
  ): Promise<Answer<Methods[Name]>>;
  on<Name extends keyof Events & string>(name: Name, listener: (...args: Events[Name]) => void): void;
  off<Name extends keyof Events & string>(name: Name, listener: (...args: Events[Name]) => void): void;
};
