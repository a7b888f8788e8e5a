import type { AuthResult } from '#contract/people/session.ts';
import { api } from '#core/requests/api.ts';
import { Failure } from '#core/requests/failure.ts';
import { SIGN_IN_ABANDONED } from '#core/requests/session/sessionCalls.ts';
import { useAuth } from '#core/session/auth.ts';
import type { SignInCard } from './useCard.ts';

/**
 * For `codeOnce`. If the response to a sign-up was lost, the code is used up, but the account exists. So this
 * signs the user in with the name and password they have typed. After a Google sign-in there is no password, so
 * they are asked to sign in.
 */
export const whenCodeUsed =
  (card: SignInCard) =>
  async (isUnanswered: boolean): Promise<AuthResult> => {
    const { userName, password } = card.typed;
    if (password !== '') return api.login(userName.trim(), password);
    if (!isUnanswered) throw new Failure('refused', 'Nothing was lost.', 400);
    useAuth.getState().leaveAccessRequest();
    card.show('login', 'Your invite may already have been accepted. Try signing in.');
    throw SIGN_IN_ABANDONED;
  };
