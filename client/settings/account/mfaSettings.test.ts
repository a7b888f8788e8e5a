// @vitest-environment happy-dom
import { createElement } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { closePage, openPage, signUp } from '#core/testing/page.ts';
import { fill, leave, onScreen, press, see, show } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { ask, authenticatorCode } from '../../../localserver/testPerson.ts';

let server: LocalServer;
let line: BadLine;
beforeEach(async () => {
  // Nothing stays to fade out.
  document.documentElement.dataset.motion = 'reduce';
  server = await startLocalServer();
  // The page uses line, while ask goes straight to server, so the test still sees what a lost
  // answer hides from the page.
  line = await badLine(server);
  openPage(line);
  await signUp(server, 'maya');
});
afterEach(async () => {
  leave();
  await closePage(server);
  await line.close();
});

const open = async () => show((await import('./MfaSettings.tsx')).MfaSettings);
const secret = () => document.querySelector('code')?.textContent ?? '';

// Covers both the lost answer to enabling MFA and the care taken with the codes that are fetched
// afterwards. Once the new codes are listed, they are viewed again inside the settings dialog, and
// closing that dialog has to be confirmed.
test('recovery codes that were lost with their answer are told of, and new ones offered', async () => {
  await open();
  await press('Set up authenticator');
  await see('Scan this QR code');
  // Read while the setup form is still on screen, since the code element disappears with it.
  const key = secret();
  await fill('Enter the 6-digit code from the app', authenticatorCode(key));
  line.loseAnswers();
  await press('Verify and enable');
  const { getAccessToken } = await import('#core/requests/tokens.ts');
  const isOn = async () =>
    (await ask(server, 'GET', '/api/me/mfa', undefined, getAccessToken() ?? '')).body.enabled;
  // Waits until the server has MFA on, so the line isn't mended before the change was made.
  await vi.waitFor(async () => expect(await isOn()).toBe(true));
  line.mend();
  await see('Your recovery codes may have changed without being shown.');
  expect(onScreen()).not.toMatch(/Set up authenticator|codes remain/);

  // Whoever looks elsewhere meanwhile still finds it.
  await open();
  await see('Your recovery codes may have changed without being shown.');
  // Uses the next 30-second step, because the earlier code was already spent on enabling.
  await fill('Authenticator code', authenticatorCode(key, Date.now() + 30_000));
  await press('Replace recovery codes');
  await see('Save these new codes.');
  expect(document.querySelectorAll('li')).toHaveLength(10);

  // They do not go by accident: another page leaves them, and closing the settings asks first.
  const { default: SettingsDialog } = await import('../SettingsDialog.tsx');
  const onClose = vi.fn();
  show(() => createElement(SettingsDialog, { page: 'account', onClose }));
  await see('These codes are shown only once.');
  await press('Close settings');
  await press('Not yet');
  await see('These codes are shown only once.');
  expect(onClose).not.toHaveBeenCalled();
  await press('Close settings');
  await press('I saved them');
  expect(onClose).toHaveBeenCalled();
});
