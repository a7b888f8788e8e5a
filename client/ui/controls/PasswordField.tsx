/*
 * Builds a password input whose end button switches between masked and readable text. The hook
 * holds that one flag and derives both returned props from it. The component spreads them last, so
 * they replace any `type` or `end` from the caller.
 */
import { Eye, EyeOff } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { Field } from './Field.tsx';
import { IconButton } from './IconButton.tsx';

/** Props for a field that hides its text and has a button to show it. */
export function usePasswordEye(): Pick<ComponentProps<typeof Field>, 'type' | 'end'> {
  const [isShown, setIsShown] = useState(false);
  return {
    type: isShown ? 'text' : 'password',
    end: (
      <IconButton
        label={isShown ? 'Hide password' : 'Show password'}
        aria-pressed={isShown}
        onClick={() => setIsShown(!isShown)}
      >
        {isShown ? <EyeOff /> : <Eye />}
      </IconButton>
    ),
  };
}

export const PasswordField = (props: ComponentProps<typeof Field>) => (
  <Field spellCheck={false} autoCapitalize="none" {...props} {...usePasswordEye()} />
);
