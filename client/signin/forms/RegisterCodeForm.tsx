/*
 * Finishes a registration with the code that was sent by e-mail. The pending token in the card's
 * registration tells the server which registration is meant, both for checking the code and for
 * sending another one. The saved copy of the registration is dropped when the code is accepted or
 * the user starts over.
 */
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';
import { CardForm } from '../card/CardForm.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import { saveRegistration } from '../pendingRegistration.ts';
import type { FormProps } from '../useCard.ts';
import { CodeField } from './fields.tsx';

export function RegisterCodeForm({ card }: FormProps) {
  const { pendingToken, isInvited } = card.registration;

  // Runs inside card.work, which clears the last error unless showError was called during the
  // action. That's why a failure is caught and shown here.
  const resend = async () => {
    try {
      card.showInfo((await api.resendRegistration(pendingToken)).message);
    } catch {
      card.showError('Could not resend the code. Please try again.');
    }
  };

  // The saved registration goes only after a truthy result. After a wrong code, it stays, and the
  // user can try again with the same token.
  const verify = async () => {
    const { verifyRegistration } = useAuth.getState();
    if (await verifyRegistration(pendingToken, normalizeCode(card.typed.code))) saveRegistration(null);
  };
  // Drops the saved copy first, so that the abandoned registration isn't kept once the register
  // form is back.
  const startOver = () => {
    saveRegistration(null);
    card.show('register');
  };

  return (
    <CardForm
      card={card}
      button={isInvited ? 'Verify & create account' : 'Verify & send request'}
      onSubmit={verify}
      links={
        <>
          <LinkButton disabled={card.busy} onClick={() => card.work(resend)}>
            Resend code
          </LinkButton>
          <LinkButton question="Wrong details?" onClick={startOver}>
            Start over
          </LinkButton>
        </>
      }
    >
      <CodeField card={card} label="Verification code" autoFocus />
    </CardForm>
  );
}
