import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from 'playwright-core';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function onPath(): string | undefined {
  const places = (process.env.PATH ?? '').split(delimiter);
  return places
    .flatMap(place => NAMES.map(name => join(place, name)))
    .find(file => {
      try {
        accessSync(file, constants.X_OK);
        return true;
      } catch {
        return false;
      }
    });
}

function run(command: string, ...args: string[]) {
  const { status } = spawnSync(command, args, { stdio: ['ignore', 'inherit', 'inherit'] });
  if (status !== 0) throw new Error(`${command} ${args.join(' ')} failed.`);
}

/**
 * Returns the browser for journeys and measurements: the one in CHROMIUM, one on the PATH, or one
 * that this function installs.
 */
export function findChromium(): string {
  const found = process.env.CHROMIUM || onPath();
  if (found) return found;

  if (process.platform === 'linux' && process.getuid?.() === 0) {
    console.log('No Chromium found: installing the system package.');
    run('apt-get', 'update', '-qq');
    run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-noto-color-emoji');
    const installed = onPath();
    if (installed) return installed;
    throw new Error('The chromium package was installed, but no chromium is on the PATH.');
  }
  console.log('No Chromium found: downloading one.');
  run(process.execPath, 'node_modules/playwright-core/cli.js', 'install', 'chromium');
  return chromium.executablePath();
}

const SWITCHED_OFF = [
  // Disabled, because the address bar would load pages of its own next to each page, which take as long as ours.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  // Our list replaces the driver's list of disabled features, so repeat those that matter here.
  'AimEnabled',
  'HttpsUpgrades',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
];

/**
 * Switches for a fake microphone (which beeps), camera and screen. Access is granted without asking, and sound
 * plays without a user gesture.
 */
export const FAKE_DEVICES = [
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  '--auto-select-desktop-capture-source=Entire screen',
  '--autoplay-policy=no-user-gesture-required',
];

/** Switches for WebGL without a graphics card. */
export const SOFTWARE_GRAPHICS = ['--use-gl=angle', '--use-angle=swiftshader', '--enable-unsafe-swiftshader'];

export const launchChromium = (switches: readonly string[] = []) =>
  chromium.launch({
    executablePath: findChromium(),
    args: [`--disable-features=${SWITCHED_OFF.join(',')}`, ...switches],
  });
