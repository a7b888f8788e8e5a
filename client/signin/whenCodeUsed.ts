import type { AuthResult } from '#contract/people/session.ts';
import { api } from '#core/requests/api.ts';
import { Failure } from '#core/requests/failure.ts';
import { SIGN_IN_ABANDONED } from '#core/requests/session/sessionCalls.ts';
import { useAuth } from '#core/session/auth.ts';
import type { SignInCard } from './useCard.ts';

/**
 * Somebody's code or invite may have been used up by a try whose answer got lost, so that they have an account by now:
 * signs them in with what they have typed. Not after Google, where no password was typed.
 */
export const whenCodeUsed =
  (card: SignInCard) =>
  async (isUnanswered: boolean): Promise<AuthResult> => {
    const { userName, password } = card.typed;
    if (password !== '') return api.login(userName.trim(), password);
    if (!isUnanswered) throw new Failure('refused', 'Nothing was lost.', 400);
    useAuth.getState().leaveAccessRequest();
    card.show('login', 'Your invite may already have been accepted. Try logging in.');
    throw SIGN_IN_ABANDONED;
  };
