import { useRef } from 'react';
import { userErrorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { ApiError } from '#core/requests/apiError.ts';
import { useAuth } from '#core/session/auth.ts';
import { CardForm } from '../card/CardForm.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import type { FormProps } from '../useCard.ts';
import { CodeField, PasswordField, UserNameField } from './fields.tsx';

export function ForgotForm({ card }: FormProps) {
  const sendCode = async () => {
    try {
      const { message } = await api.forgotPassword(card.typed.userName.trim());
      // Otherwise the forgotten guess would stand there, unseen, as the new password.
      card.type({ password: '' });
      card.show('reset', message);
    } catch {
      card.fail('Could not start the reset. Please try again.');
    }
  };
  return (
    <CardForm card={card} button="Send reset code" onSubmit={sendCode} links={<BackToLogin card={card} />}>
      <UserNameField card={card} />
    </CardForm>
  );
}

export function ResetForm({ card }: FormProps) {
  /** The last press got no answer: it may have changed the password and used the code up. */
  const isUnanswered = useRef(false);
  const reset = async () => {
    const userName = card.typed.userName.trim();
    const { password } = card.typed;
    const { login, clearError } = useAuth.getState();
    try {
      await api.resetWithOtp(userName, card.typed.code.trim(), password);
    } catch (error) {
      const mayBeDone = isUnanswered.current && error instanceof ApiError;
      isUnanswered.current = !(error instanceof ApiError);
      if (mayBeDone && ((await login(userName, password)) || useAuth.getState().pendingMfaChallenge)) return;
      clearError();
      card.fail(userErrorText(error) || 'Invalid or expired code.');
      return;
    }
    const isIn = await login(userName, password);
    if (!isIn) card.show('login', 'Password reset. You can log in now.');
  };
  return (
    <CardForm card={card} button="Reset password" onSubmit={reset} links={<BackToLogin card={card} />}>
      <UserNameField card={card} />
      <CodeField card={card} label="Reset code" autoComplete="off" />
      <PasswordField card={card} label="New password" placeholder="New password: at least 8 characters" />
    </CardForm>
  );
}

const BackToLogin = ({ card }: FormProps) => (
  <LinkButton question="Remembered it?" onClick={() => card.show('login')}>
    Back to log in
  </LinkButton>
);
