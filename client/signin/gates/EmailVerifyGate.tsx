/*
 * Asks for the code that confirms the user's e-mail address, and lets the user switch to another
 * address first. Opening the screen sends a code automatically, unless one has already gone to
 * that address. The pending address decides what happens to a code: without one, it confirms the
 * account's address, and with one, it completes the change. That address is also saved for the
 * next page, so a code stays usable after the page was closed. The two forms share one
 * useCardWork, whose form number keeps late answers off the wrong form.
 */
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

/**
 * The last address to which a code was sent automatically. Until the page reloads, opening this screen again doesn't send
 * another code to that address.
 */
let lastAutomaticCode: string | null = null;

/**
 * Returns the new address to which the previous page sent a code, if there is one. If the user left that page to get their
 * code, this also prevents another automatic one, which would make theirs invalid.
 */
function consumePendingEmail(key: string, email: string): string | null {
  // There are three outcomes. Null means that nothing was saved, so an automatic code may be sent.
  // A saved step without an address means that the code went to the account's own address: this
  // returns null, but still holds back the automatic code. Otherwise, the saved address is
  // returned.
  const left = consumeStep(key);
  if (left !== null) lastAutomaticCode = email;
  return left || null;
}

/** Shown until the user's e-mail address is confirmed. */
export default function EmailVerifyGate() {
  const email = useAuth(state => state.user?.email ?? '');
  // The user's id is part of the key, so an address that was saved for one account isn't picked up
  // by another.
  const key = useAuth(state => `quorvel:codeSentTo:${state.user?.id}`);
  const card = useCardWork();
  const { showInfo, showError } = card;
  const [code, setCode] = useState('');
  const [newEmail, setNewEmail] = useState<string | null>(null);
  /** A new address that waits for its code. While this is set, codes confirm this address, not the account's. */
  const [pendingEmail, setPendingEmail] = useState(() => consumePendingEmail(key, email));
  // A pending address wins over the account's. The text "your inbox" appears only if the account
  // has no address.
  const shownEmail = pendingEmail ?? (email || 'your inbox');
  useSaveForNextPage(key, pendingEmail ?? '');

  useEffect(() => {
    // Remembered before the request starts, because useCardWork creates showInfo and showError
    // anew when it runs, and the effect can therefore run again while the request is still under
    // way. After a failure, the address stays remembered, so nothing is retried automatically, and
    // the notice points to the resend link.
    if (!email || email === lastAutomaticCode) return;
    lastAutomaticCode = email;
    api.sendVerification().then(
      () => showInfo(`We emailed a code to ${email}.`),
      () => showError('Could not send the code. Tap Resend code.'),
    );
  }, [email, showInfo, showError]);

  // Repeats whichever request sent the last code, so that the new code fits what verify will do
  // with it.
  const sendCode = () =>
    pendingEmail === null ? api.sendVerification() : api.requestEmailChange(pendingEmail);

  const resend = async () => {
    try {
      await sendCode();
      showInfo(`A new code is on its way to ${shownEmail}.`);
    } catch {
      showError('Could not resend the code. Try again shortly.');
    }
  };

  const verify = async () => {
    try {
      if (pendingEmail === null) {
        await api.verifyEmail(normalizeCode(code));
        // Read from the store after the request, not from the render, because the user may have
        // changed or logged out in the meantime.
        const { user, showUser } = useAuth.getState();
        if (user) showUser({ ...user, emailVerified: true });
      } else {
        // The server answers with the updated user, so the store takes over the new address from
        // there.
        useAuth.getState().showUser(await api.confirmEmailChange(normalizeCode(code)));
      }
    } catch (error) {
      showError(getFailureText(error, 'Invalid or expired code.'));
    }
  };

  const changeAddress = async (address: string) => {
    const isOwn = address.toLowerCase() === email.toLowerCase();
    try {
      await (isOwn ? api.sendVerification() : api.requestEmailChange(address));
    } catch (error) {
      showError(getFailureText(error, 'Could not send the code. Try again shortly.'));
      return;
    }
    // These two lines run even if the user has gone back during the request. The server has
    // already sent a code for this address, so the code form must use it, and a code typed for the
    // previous address no longer fits. Only the steps after the isOpen check depend on the form
    // still being there.
    setPendingEmail(isOwn ? null : address);
    setCode('');
    if (!card.isOpen()) return;
    setNewEmail(null);
    card.replaceForm(`We emailed a code to ${address}.`);
  };

  // Opens the address form with a text, or closes it with null. Passing on card.info keeps the
  // notice about the last code, which replaceForm would otherwise clear. A running action can no
  // longer show its outcome.
  const edit = (address: string | null) => {
    card.replaceForm(card.info);
    setNewEmail(address);
  };
  // There is a back step only while the address form is open. On the code form, null is passed
  // instead.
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
  // Both forms sit at the same place in the tree. Their different keys make React mount a new
  // CardForm on each switch, so its focus effect, which runs only on mounting, gets another
  // chance.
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
