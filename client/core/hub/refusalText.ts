import { errorText } from '../errorText.ts';

/** Why the hub refused something. Of what failed on the way, the raw words tell the user nothing: then it is `otherwise`. */
export const refusalText = (error: unknown, otherwise: string): string =>
  error instanceof Error && error.message.includes('HubException: ') ? errorText(error) : otherwise;
