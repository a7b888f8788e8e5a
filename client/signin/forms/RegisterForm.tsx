/*
 * Collects the details of a new account and sends them to the auth store's register action.
 * Whether there is an invite changes the main button and shows or hides the question about the
 * reason for joining. If the answer contains a pending token, the registration is put on the card
 * and saved, and the form for the e-mailed code follows.
 */
import { useAuth } from '#core/session/auth.ts';
import { TextArea } from '#ui/controls/Field.tsx';
import { CardForm } from '../card/CardForm.tsx';
import { saveRegistration } from '../pendingRegistration.ts';
import { getRegistrationDetails, hasNoInvite } from '../registration.ts';
import type { FormProps } from '../useCard.ts';
import { InviteCodeField, optionalLabel, PasswordField, TypedField, UserNameField } from './fields.tsx';

export function RegisterForm({ card }: FormProps) {
  const { typed } = card;
  // Worked out again on each render, so the button and the note field follow what is typed in the
  // invite field.
  const noInvite = hasNoInvite(typed);

  // An answer that isn't ok, or that has no pending token, ends here: without a token, the code
  // form would have nothing to verify.
  const register = async () => {
    const answer = await useAuth.getState().register(getRegistrationDetails(typed));
    if (!answer.ok || !answer.pendingToken) return;
    const sentTo = answer.email || typed.email.trim();
    // The flag is stored with the token because the code form takes its button text from it: if
    // noInvite is true, isInvited is false, and the button there says "Verify & send request".
    const pending = { pendingToken: answer.pendingToken, email: sentTo, isInvited: !noInvite };
    // The code form reads the token from the card, so it has to be set before that form is shown.
    card.setRegistration(pending);
    saveRegistration(pending);
    card.show('registerCode', `We emailed a code to ${sentTo}. Enter it to finish.`);
  };

  return (
    <CardForm card={card} button={noInvite ? 'Request access' : 'Create account'} onSubmit={register}>
      <InviteCodeField
        card={card}
        label={optionalLabel('Invite code')}
        placeholder="No code? Leave empty to ask for access"
        required={false}
      />
      <UserNameField card={card} />
      <TypedField
        card={card}
        name="displayName"
        label={optionalLabel('Display name')}
        placeholder="How friends see you"
        required={false}
        autoComplete="nickname"
        autoCapitalize="words"
      />
      <TypedField
        card={card}
        name="email"
        type="email"
        label="Email"
        placeholder="me@example.com (for verification & resets)"
        autoComplete="email"
      />
      {noInvite && (
        <TextArea
          label={optionalLabel('Why do you want to join?')}
          placeholder="Who sent you, or what brings you here"
          maxLength={280}
          rows={2}
          value={typed.note}
          onChange={event => card.type({ note: event.target.value })}
        />
      )}
      <input
        className="visually-hidden"
        name="hp_x7"
        aria-hidden="true"
        tabIndex={-1}
        autoComplete="off"
        value={typed.website}
        onChange={event => card.type({ website: event.target.value })}
      />
      <PasswordField card={card} placeholder="Password: at least 8 characters" />
    </CardForm>
  );
}
