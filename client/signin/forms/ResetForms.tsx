/*
 * Resets a forgotten password in two steps. The first form asks the server for a code for a user
 * name, and the second one sends that code with the new password. Both use the same typed user
 * name, so it's already filled in on the second form. After a successful reset, the user is logged
 * in with the new password or, if that fails, sent to the login form.
 */
import { api } from '#core/requests/api.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSaveForNextPage } from '#core/storage/useSaveForNextPage.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';
import { CardForm } from '../card/CardForm.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import { type FormProps, RESET_KEY } from '../useCard.ts';
import { CodeField, PasswordField, UserNameField } from './fields.tsx';

export function ForgotForm({ card }: FormProps) {
  // If the request fails, the form stays open and the typed password isn't cleared, because both
  // steps after the request are skipped.
  const sendCode = async () => {
    try {
      const { message } = await api.forgotPassword(card.typed.userName.trim());
      // Clear the wrong password that was typed to log in. It would stay in the field for the new password,
      // where nobody can read it.
      card.type({ password: '' });
      // The server's own message becomes the info text of the reset form.
      card.show('reset', message);
    } catch {
      card.showError('Could not start the reset. Please try again.');
    }
  };
  return (
    <CardForm card={card} button="Send reset code" onSubmit={sendCode} links={<BackToLogin card={card} />}>
      <UserNameField card={card} />
    </CardForm>
  );
}

export function ResetForm({ card }: FormProps) {
  // Only the user name is saved, neither the code nor the new password.
  useSaveForNextPage(RESET_KEY, card.typed.userName.trim());
  const reset = async () => {
    // The same trimmed name is used for the reset and for the login after it.
    const userName = card.typed.userName.trim();
    const { password } = card.typed;
    const code = normalizeCode(card.typed.code);
    try {
      await api.resetWithOtp(userName, code, password);
    } catch (error) {
      // Returning here matters: the password hasn't been changed, so a login with the new one must
      // not follow.
      card.showError(getFailureText(error, 'Invalid or expired code.'));
      return;
    }
    // At this point the new password is already set. A login without success is therefore no error
    // of the reset, and the user gets the login form with a notice.
    if (!(await useAuth.getState().login(userName, password)))
      card.show('login', 'Password reset. You can log in now.');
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
