import { Hourglass } from 'lucide-react';
import { useState } from 'react';
import { MFA_KEY, useAuth } from '#core/session/auth.ts';
import { useSaveForNextPage } from '#core/storage/useSaveForNextPage.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { CardForm } from '../card/CardForm.tsx';
import { LinkButton } from '../card/LinkButton.tsx';
import type { FormProps } from '../useCard.ts';
import { InviteCodeField, TypedField } from './fields.tsx';

/** Asks for the second factor, after every way to sign in. */
export function MfaForm({ card }: FormProps) {
  const [trustDevice, setTrustDevice] = useState(true);
  const challenge = useAuth(state => state.pendingMfaChallenge);
  useSaveForNextPage(MFA_KEY, challenge);
  return (
    <CardForm
      // The last form's info text, such as where a code was sent, doesn't belong here.
      card={{ ...card, info: null }}
      button="Verify code"
      onSubmit={() => useAuth.getState().completeMfaLogin(normalizeCode(card.typed.mfaCode), trustDevice)}
      links={<LinkButton onClick={card.toLogin}>Cancel MFA sign-in</LinkButton>}
    >
      <TypedField
        card={card}
        name="mfaCode"
        label="Authenticator or recovery code"
        placeholder="6-digit code or recovery code"
        autoComplete="one-time-code"
        autoFocus
      />
      <CheckBox checked={trustDevice} onChange={setTrustDevice} label="Trust this device for 30 days" />
    </CardForm>
  );
}

/** For people who have registered without an invite. If they get one while they wait, it lets them in immediately. */
export function AccessRequestForm({ card }: FormProps) {
  return (
    <CardForm
      card={{ ...card, info: null }}
      button="Use invite code"
      onSubmit={() => useAuth.getState().redeemInvite(card.typed.inviteCode.trim())}
      links={
        <LinkButton question="Not now?" onClick={card.toLogin}>
          Back to log in
        </LinkButton>
      }
    >
      <Banner icon={<Hourglass />}>
        Your request to join is waiting for approval. We’ll email you when you’re in. Got a sign-up invite
        from an admin? Paste it to get in now. (Server invites work after you’re in.)
      </Banner>
      <InviteCodeField card={card} autoFocus />
    </CardForm>
  );
}
