import { expect, test } from 'vitest';
import { signInToHome, startApp } from './app.ts';

const app = startApp({ devices: true });

test('the call controls are within reach everywhere, and typed letters do not act as shortcuts', async () => {
  const [sam, maya] = await Promise.all([app.visit({ hasTouch: true }), app.visit()]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  await sam.getByRole('button', { name: /^Maya/ }).first().click();
  await sam.getByRole('button', { name: 'Start voice call' }).click();
  await maya.getByRole('button', { name: 'Accept', exact: true }).click();

  // The call is shown inside the conversation and can be enlarged.
  const call = sam.getByRole('region', { name: 'Call with Maya' });
  await call.getByRole('toolbar', { name: 'Call controls' }).waitFor();
  // In a short window, the title bar does not cover the open panel.
  await sam.setViewportSize({ width: 1280, height: 620 });
  await call.getByRole('button', { name: 'Video & screen quality' }).click();
  const titleBar = await sam.getByRole('banner').first().boundingBox();
  const quality = await sam.getByRole('dialog', { name: 'Quality settings' }).boundingBox();
  expect(quality?.y).toBeGreaterThan(titleBar?.height ?? 0);
  await sam.getByRole('button', { name: 'Close quality settings' }).click();
  await sam.setViewportSize({ width: 1440, height: 900 });
  await call.getByRole('button', { name: 'Pop out (full window)' }).click();
  await sam.keyboard.press('m');
  await maya.getByRole('button', { name: 'Expand call' }).click();
  const samIsMuted = maya.getByRole('img', { name: 'Muted' });
  await samIsMuted.waitFor();

  // The controls hide while a video is showing. The tap that brings them back presses none of them; the next tap does.
  const unmute = call.getByRole('button', { name: 'Unmute' });
  const { x = 0, y = 0 } = (await unmute.boundingBox()) ?? {};
  await call.getByRole('button', { name: 'Start camera' }).click();
  await sam.mouse.move(200, 300);
  const isHidden = () => call.getAttribute('data-idle');
  await expect.poll(isHidden, { timeout: 10_000 }).toBe('true');
  await sam.touchscreen.tap(x + 8, y + 8);
  await expect.poll(isHidden).toBeNull();
  expect(await unmute.count()).toBe(1);
  await sam.touchscreen.tap(x + 8, y + 8);
  await samIsMuted.waitFor({ state: 'detached' });
  // Use the keyboard from here on: on a slow machine, the controls hide again before the mouse reaches them.
  await call.getByRole('button', { name: 'Mute', exact: true }).press('Enter');
  await samIsMuted.waitFor();

  await call.getByRole('button', { name: 'Toggle chat' }).press('Enter');
  const chat = sam.getByRole('complementary', { name: 'Call chat' });
  await chat.getByRole('textbox').click();
  await sam.keyboard.type('Hmm, my microphone');
  await sam.keyboard.press('Enter');
  await chat.getByText('Hmm, my microphone').waitFor();
  expect(await samIsMuted.count()).toBe(1);

  // Outside the conversation, the call is a small window with a button that leads back.
  await sam.getByRole('button', { name: 'Dock to conversation' }).press('Enter');
  await sam.getByRole('button', { name: /^The Back Porch/ }).click();
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  // In a tall window, the small window is in the sidebar, where it hides neither channels nor members.
  const channels = sam.getByRole('complementary', { name: 'Channels' });
  const getDistance = async () => {
    const [small, sidebar] = await Promise.all([call.boundingBox(), channels.boundingBox()]);
    return (small?.x ?? 0) - (sidebar?.x ?? 0);
  };
  await expect.poll(getDistance).toBeGreaterThan(200);
  await sam.setViewportSize({ width: 1440, height: 1000 });
  await expect.poll(getDistance).toBeLessThan(20);
  await channels.getByRole('button', { name: /^Game table/ }).click({ trial: true });
  // The user can move the small window anywhere, and it stays there.
  const grip = call.getByRole('button', { name: 'Move Call with Maya' });
  for (let step = 0; step < 8; step += 1) await grip.press('Shift+ArrowRight');
  for (let step = 0; step < 8; step += 1) await grip.press('Shift+ArrowDown');
  await field.focus();
  expect(await getDistance()).toBeGreaterThan(200);
  await call.getByRole('button', { name: 'Unmute' }).click();
  await samIsMuted.waitFor({ state: 'detached' });
  await call.getByRole('button', { name: 'Open direct message' }).click();
  await call.getByRole('toolbar', { name: 'Call controls' }).waitFor();

  await call.getByRole('button', { name: 'Leave call' }).press('Enter');
  await maya.getByText('Sam left the call').waitFor();
});
