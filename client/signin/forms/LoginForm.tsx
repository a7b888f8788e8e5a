/*
 * Draws the login card from the typed values that the card shares between its forms, and passes
 * them to the login action of the auth store. The result of that action isn't used here, so this
 * form moves to another one only through its "Forgot password?" link.
 */
import { useAuth } from '#core/session/auth.ts';
import { CardForm } from '../card/CardForm.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import styles from '../signin.module.css';
import type { FormProps } from '../useCard.ts';
import { PasswordField, UserNameField } from './fields.tsx';

export function LoginForm({ card }: FormProps) {
  // On submit, the user name is trimmed, but the password is sent exactly as typed, because spaces
  // may be part of it.
  const { userName, password } = card.typed;
  return (
    <CardForm
      card={card}
      button="Sign in"
      onSubmit={() => useAuth.getState().login(userName.trim(), password)}
      aboveButton={
        <div className={styles.beside}>
          <small>Authenticator code is asked next if MFA is on</small>
          <LinkButton onClick={() => card.show('forgot')}>Forgot password?</LinkButton>
        </div>
      }
    >
      <UserNameField card={card} isNew={false} />
      <PasswordField card={card} placeholder="Password" autoComplete="current-password" />
    </CardForm>
  );
}
