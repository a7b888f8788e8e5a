import type { ReactNode } from 'react';
import type { Form, FormProps } from '../useCard.ts';
import { GoogleCodeForm, GoogleInviteForm } from './GoogleForms.tsx';
import { ForgotForm, ResetForm } from './ResetForms.tsx';
import { AccessRequestForm, MfaForm } from './WaitingForms.tsx';

const FORMS: Readonly<Record<Exclude<Form, 'login' | `register${string}`>, (props: FormProps) => ReactNode>> =
  {
    forgot: ForgotForm,
    reset: ResetForm,
    googleCode: GoogleCodeForm,
    googleInvite: GoogleInviteForm,
    mfa: MfaForm,
    accessRequest: AccessRequestForm,
  };

/** The forms that the first two lead to. */
export default function LaterForm({ card }: FormProps) {
  const CurrentForm = FORMS[card.form as keyof typeof FORMS];
  return <CurrentForm card={card} />;
}
