import { useEffect, useState } from 'react';
import { api } from '#core/requests/api.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { consumeStep } from '#core/storage/storage.ts';
import { useSaveForNextPage } from '#core/storage/useSaveForNextPage.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';
import { Field } from '#ui/controls/Field.tsx';
import { CardForm } from '../card/CardForm.tsx';
import { CardHead, CardScreen } from '../card/CardScreen.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import { useCardWork } from '../card/useCardWork.ts';
import { useBackStep } from '../useBackStep.ts';

/** Each address gets one code by itself in a page load, however often the gate comes up. */
let lastAutomaticCode: string | null = null;

/**
 * Another address that the last page had a code sent to. There, somebody has left the gate to fetch a code: a new one would
 * end it.
 */
function takePending(key: string, email: string): string | null {
  const left = consumeStep(key);
  if (left !== null) lastAutomaticCode = email;
  return left || null;
}

/** Holds back a user whose e-mail address is not proven yet. */
export default function EmailVerifyGate() {
  const email = useAuth(state => state.user?.email ?? '');
  const key = useAuth(state => `quorvel:codeSentTo:${state.user?.id}`);
  const card = useCardWork();
  const { tell, fail } = card;
  const [code, setCode] = useState('');
  const [newEmail, setNewEmail] = useState<string | null>(null);
  /** Asked for in place of the account's address: codes then prove this one. */
  const [pendingEmail, setPendingEmail] = useState(() => takePending(key, email));
  const shownEmail = pendingEmail ?? (email || 'your inbox');
  useSaveForNextPage(key, pendingEmail ?? '');

  useEffect(() => {
    if (!email || email === lastAutomaticCode) return;
    lastAutomaticCode = email;
    api.sendVerification().then(
      () => tell(`We emailed a code to ${email}.`),
      () => fail('Could not send the code. Tap Resend code.'),
    );
  }, [email, tell, fail]);

  const sendCode = () =>
    pendingEmail === null ? api.sendVerification() : api.requestEmailChange(pendingEmail);

  const resend = async () => {
    try {
      await sendCode();
      tell(`A new code is on its way to ${shownEmail}.`);
    } catch {
      fail('Could not resend the code. Try again shortly.');
    }
  };

  const verify = async () => {
    try {
      if (pendingEmail === null) {
        await api.verifyEmail(normalizeCode(code));
        const { user, showUser } = useAuth.getState();
        if (user) showUser({ ...user, emailVerified: true });
      } else {
        useAuth.getState().showUser(await api.confirmEmailChange(normalizeCode(code)));
      }
    } catch (error) {
      fail(getFailureText(error, 'Invalid or expired code.'));
      // An earlier try may have got no answer and worked: then the code is used up, and this gate goes.
      await useAuth.getState().refreshUser();
    }
  };

  const changeAddress = async (address: string) => {
    const isOwn = address.toLowerCase() === email.toLowerCase();
    try {
      await (isOwn ? api.sendVerification() : api.requestEmailChange(address));
    } catch (error) {
      fail(getFailureText(error, 'Could not send the code. Try again shortly.'));
      return;
    }
    setPendingEmail(isOwn ? null : address);
    setCode('');
    if (!card.isOpen()) return;
    setNewEmail(null);
    card.leave(`We emailed a code to ${address}.`);
  };

  const edit = (address: string | null) => {
    card.leave(card.info);
    setNewEmail(address);
  };
  useBackStep(newEmail === null ? null : () => edit(null));

  if (newEmail !== null) {
    return (
      <CardScreen>
        <CardHead title="Update your email">
          We’ll send a code to the new address. Your account switches to it once you enter that code.
        </CardHead>
        <CardForm
          key="address"
          card={{ ...card, info: null }}
          button="Send code"
          disabled={newEmail.trim() === ''}
          onSubmit={() => changeAddress(newEmail.trim())}
          links={<LinkButton onClick={() => edit(null)}>Back</LinkButton>}
        >
          <Field
            label="Email"
            type="email"
            placeholder="sam@example.com"
            autoComplete="email"
            required
            autoFocus
            value={newEmail}
            onChange={event => setNewEmail(event.target.value)}
          />
        </CardForm>
      </CardScreen>
    );
  }
  return (
    <CardScreen>
      <CardHead title="Verify your email">
        Enter the code we sent to <b>{shownEmail}</b> to finish setting up.
      </CardHead>
      <CardForm
        key="code"
        card={card}
        button="Verify & continue"
        disabled={code.trim() === ''}
        onSubmit={verify}
        links={
          <>
            <LinkButton disabled={card.busy} onClick={() => card.work(resend)}>
              Resend code
            </LinkButton>
            <LinkButton onClick={() => edit(email)}>Wrong email?</LinkButton>
            <LinkButton question="Wrong account?" onClick={() => useAuth.getState().logout()}>
              Log out
            </LinkButton>
          </>
        }
      >
        <Field
          label="Verification code"
          placeholder="6-digit code from your email"
          inputMode="numeric"
          autoComplete="one-time-code"
          required
          autoFocus
          value={code}
          onChange={event => setCode(event.target.value)}
        />
      </CardForm>
    </CardScreen>
  );
}
