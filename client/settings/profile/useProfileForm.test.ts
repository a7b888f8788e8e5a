// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { render, unmount } from '#core/testing/screen.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import type { ProfileForm } from './useProfileForm.ts';

let server: LocalServer;
/**
 * Replaced on each render, so it has to be read again after a change. A copy kept from before
 * would still hold the old fields and the old `save`.
 */
let form: ProfileForm;
/**
 * Retries until the form matches, because state changes reach `form` only with a later render.
 */
const seeForm = (expected: object) => vi.waitFor(() => expect(form).toMatchObject(expected));

beforeEach(async () => {
  server = await openPageOf('maya');
  const { useAuth } = await import('#core/session/auth.ts');
  const { useProfileForm } = await import('./useProfileForm.ts');
  const { user: signedIn } = useAuth.getState();
  if (!signedIn) throw new Error('Nobody is signed in.');
  render(() => {
    form = useProfileForm(useAuth(state => state.user) ?? signedIn);
    return null;
  });
  // The extras start as null, so this waits until they are loaded and can be edited.
  await seeForm({ extras: { nowText: '' } });
});
afterEach(async () => {
  unmount();
  await closePage(server);
});

/**
 * Waits for the render that contains the edits, since `save` works with the fields of the render
 * it came from.
 */
async function edit(basics: Partial<ProfileForm['basics']>, nowText: string) {
  form.editBasics(basics);
  if (form.extras) form.editExtras({ ...form.extras, nowText });
  await seeForm({ basics, extras: { nowText } });
}

test('keeps text that was typed while the profile was being saved, and saves it the next time', async () => {
  await edit({ displayName: 'Maya of the porch' }, 'The Hobbit');
  const saving = form.save();
  // Edits while the first save is still running. These values must neither be sent with it nor be
  // overwritten by its result.
  await edit({ customStatus: 'Back soon' }, 'The kettle');
  await saving;
  await seeForm({ isSaving: false, isDirty: true, error: '', extras: { nowText: 'The kettle' } });
  const { api } = await import('#core/requests/api.ts');
  expect(await api.me()).toMatchObject({ displayName: 'Maya of the porch', customStatus: null });

  await form.save();
  await seeForm({ isSaving: false, isDirty: false, error: '' });
  expect(await api.me()).toMatchObject({ customStatus: 'Back soon' });
});

test('if only a part of saving fails, the error message says what was saved', async () => {
  await edit({ displayName: 'Maya of the porch' }, 'The Hobbit');
  // Only the refresh after saving the extras fails here, as the second half of the expected
  // message shows. The form stays dirty and keeps the text.
  intercept(`/api/profiles/${form.user.id}`, async () => Response.json({}, { status: 500 }));
  await form.save();
  await seeForm({
    error:
      'Profile details saved, but customization could not finish saving. Customization was saved, but could not be refreshed. Try again.',
    isDirty: true,
    extras: { nowText: 'The Hobbit' },
  });
});

test('a slow removal of the old picture does not remove a newly uploaded one', async () => {
  const requests = intercept('/api/me', async send => {
    // Delays the first request, the removal, so that it would finish after the upload if the two
    // weren't queued.
    if (requests.mock.calls.length === 1) await new Promise(resolve => setTimeout(resolve, 300));
    return send();
  });
  form.images.remove('avatar');
  form.images.pick('avatar', new File(['GIF89a'], 'wave.gif', { type: 'image/gif' }));
  // Without this, `busy` could be false before the second save has even begun.
  await vi.waitFor(() => expect(requests.mock.calls.length).toBeGreaterThan(1));
  await seeForm({ images: { busy: false } });
  expect(form.user.avatarUrl).toMatch(/gif$/);
});
