import type { CallHubMethods } from '../../contract/talk/calls.ts';
import { type HubMethods, hubMethod } from '../hubMethods.ts';

export const callMethods = {
  GetActiveCall: hubMethod([], () => null),
} satisfies HubMethods<CallHubMethods>;
