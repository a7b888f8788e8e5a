/*
 * Connects the input fields of the sign-in forms to the values typed on the card. TypedField does
 * the work: it reads one value by its name and writes changes back through card.type. The other
 * fields are TypedFields with a fixed name and suitable defaults. Because the values live on the
 * card and not in the fields, they survive a change of form.
 */
import type { ComponentProps, ReactNode } from 'react';
import { Field } from '#ui/controls/Field.tsx';
import { usePasswordEye } from '#ui/controls/PasswordField.tsx';
import type { FormProps, Typed } from '../useCard.ts';

export const optionalLabel = (text: string): ReactNode => (
  <>
    {text} <small className="dim">(optional)</small>
  </>
);

type FieldProps = Omit<ComponentProps<typeof Field>, 'name'>;

type TypedFieldProps = FormProps &
  FieldProps & {
    /**
     * Replaces the omitted name of Field with a narrower one, so a misspelled name fails to
     * compile.
     */
    name: keyof Typed;
  };

/**
 * The order of the props decides who wins. The defaults come before the caller's props, so
 * required={false} works, while value and onChange come last and can't be replaced. Typing "a"
 * into the field named email calls card.type({ email: 'a' }).
 */
export function TypedField({ card, name, ...rest }: TypedFieldProps) {
  return (
    <Field
      required
      spellCheck={false}
      autoCapitalize="none"
      {...rest}
      value={card.typed[name]}
      onChange={event => card.type({ [name]: event.target.value })}
    />
  );
}

/**
 * isNew changes only the placeholder. The length and the letters aren't checked here.
 */
export function UserNameField({ card, isNew = true }: FormProps & { isNew?: boolean }) {
  return (
    <TypedField
      card={card}
      name="userName"
      label="Username"
      placeholder={isNew ? 'Username: 3-32 letters, numbers or _' : 'Username'}
      autoComplete="username"
    />
  );
}

/**
 * The login form overrides the autoComplete default, so that password managers fill in the
 * existing password instead of suggesting a new one. The props from usePasswordEye come last and
 * win over the caller's.
 */
export const PasswordField = ({ card, ...rest }: FormProps & FieldProps) => (
  <TypedField
    card={card}
    name="password"
    label="Password"
    autoComplete="new-password"
    {...rest}
    {...usePasswordEye()}
  />
);

/**
 * The caller's props come after the defaults, which lets the register form make the code optional
 * with its own label and placeholder.
 */
export function InviteCodeField({ card, ...rest }: FormProps & FieldProps) {
  return (
    <TypedField
      card={card}
      name="inviteCode"
      label="Invite code"
      placeholder="Paste your invite code"
      autoComplete="off"
      {...rest}
    />
  );
}

/** The field for a six-digit code, which phones offer to fill in. */
export function CodeField({ card, ...rest }: FormProps & FieldProps) {
  return (
    <TypedField
      card={card}
      name="code"
      placeholder="6-digit code from your email"
      inputMode="numeric"
      autoComplete="one-time-code"
      {...rest}
    />
  );
}
