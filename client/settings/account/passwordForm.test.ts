// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { usePasswordForm } from './PasswordForm.tsx';

test('if the new passwords differ, the notice says that the change failed, not that it may have worked', async () => {
  const form = renderHook(usePasswordForm);
  // These 11 characters pass the length check while the confirmation is still empty, so the
  // mismatch is what refuses the change.
  act(() => form.current().type('next', 'porch-light'));
  await act(() => form.current().save());
  form.unmount();
  // The toast is read after the form has unmounted.
  expect(useToastMessage.getState().message?.title).toBe("Changing your password didn't work");
});
