/*
 * Looks up the component for the card's current form and renders it with the same card, so the
 * caller needs to know only this one component for the steps after login and registration.
 */
import type { ReactNode } from 'react';
import type { Form, FormProps } from '../useCard.ts';
import { GoogleCodeForm, GoogleInviteForm } from './GoogleForms.tsx';
import { RegisterCodeForm } from './RegisterCodeForm.tsx';
import { ForgotForm, ResetForm } from './ResetForms.tsx';
import { AccessRequestForm, MfaForm } from './WaitingForms.tsx';

/**
 * The key type is Form without 'login' and 'register', so a new form name without an entry here
 * fails to compile.
 */
const FORMS: Readonly<Record<Exclude<Form, 'login' | 'register'>, (props: FormProps) => ReactNode>> = {
  registerCode: RegisterCodeForm,
  forgot: ForgotForm,
  reset: ResetForm,
  googleCode: GoogleCodeForm,
  googleInvite: GoogleInviteForm,
  mfa: MfaForm,
  accessRequest: AccessRequestForm,
};

/** All forms except the first two, which lead to these. */
export default function LaterForm({ card }: FormProps) {
  // The cast only narrows the type. For 'login' or 'register' the lookup would give undefined, and
  // rendering would throw.
  const CurrentForm = FORMS[card.form as keyof typeof FORMS];
  return <CurrentForm card={card} />;
}
