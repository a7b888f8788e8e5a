import { useEffect, useEffectEvent } from 'react';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSaveForNextPage } from '#core/storage/useSaveForNextPage.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';
import { CardForm } from '../card/CardForm.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import { getGoogleReturnCode } from '../googleReturn.ts';
import { getRegistrationDetails } from '../registration.ts';
import { type FormProps, GOOGLE_KEY } from '../useCard.ts';
import { CodeField, InviteCodeField, UserNameField } from './fields.tsx';

/**
 * Shown while the user signs in with Google in the browser. The desktop app continues by itself when the browser is done.
 * Elsewhere, the user types in the code that the browser shows.
 */
export function GoogleCodeForm({ card }: FormProps) {
  const { google, awaitsGoogleReturn: awaitsReturn } = card;
  useSaveForNextPage(GOOGLE_KEY, google.state);

  const complete = async (code: string) => {
    const answer = await useAuth.getState().googleComplete(google.state, code);
    if (!answer.ok) return;
    // Clear a password that was typed or filled in for another way to sign in. It may belong to someone else.
    card.type({ password: '' });
    if (!answer.invite) return;
    const { email, suggestedUserName, displayName } = answer.invite;
    card.setGoogle({ ...google, email });
    card.type({ userName: suggestedUserName, displayName: displayName || '' });
    card.show('googleInvite', `No Quorvel account uses ${email} yet. Enter an invite code to create one.`);
  };

  const onReturn = useEffectEvent((address: string) => {
    const code = getGoogleReturnCode(address, google.state);
    if (code) void card.work(() => complete(code));
  });
  useEffect(() => getDesktopBridge().deepLink?.on(address => onReturn(address)), []);

  return (
    <CardForm
      card={card}
      button={awaitsReturn ? undefined : 'Continue'}
      onSubmit={() => complete(normalizeCode(card.typed.code))}
      links={
        <>
          {awaitsReturn && (
            <LinkButton
              question="Didn’t come back here?"
              onClick={() => card.setGoogle({ ...google, wantsCodeField: true })}
            >
              Enter the code instead
            </LinkButton>
          )}
          <BackToLogin card={card} />
        </>
      }
    >
      {!awaitsReturn && (
        <CodeField card={card} label="Code from your browser" placeholder="6-digit code" autoFocus />
      )}
    </CardForm>
  );
}

/** Creates an account for a Google address that has none yet. */
export function GoogleInviteForm({ card }: FormProps) {
  const signUp = () => useAuth.getState().googleSignup(card.google.state, getRegistrationDetails(card.typed));
  return (
    <CardForm card={card} button="Create account" onSubmit={signUp} links={<BackToLogin card={card} />}>
      <InviteCodeField card={card} />
      <UserNameField card={card} />
    </CardForm>
  );
}

const BackToLogin = ({ card }: FormProps) => (
  <LinkButton question="Changed your mind?" onClick={() => card.show('login')}>
    Back to log in
  </LinkButton>
);
