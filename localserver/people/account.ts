import type { accountEndpoints } from '../../contract/people/account.ts';
import type { Handlers } from '../handlers.ts';

export const accountHandlers = {
  me: ({ user }) => user.user,
} satisfies Handlers<typeof accountEndpoints>;
