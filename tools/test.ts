/** `npm test`: everything that must hold, in the order in which a fault is cheapest to find. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findChromium } from './chromium.ts';

const scratch = mkdtempSync(join(tmpdir(), 'quorvel-test-'));
const env = { ...process.env, CHROMIUM: findChromium() };
let passed = 0;
let failed = 0;

function step(title: string, ...command: string[]): boolean {
  console.log(`\n${title}`);
  return spawnSync('npx', ['--no-install', ...command], { env, stdio: 'inherit' }).status === 0;
}

function tests(title: string, project: string): boolean {
  const report = join(scratch, `${project}.json`);
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const fine = step(title, 'vitest', 'run', '--project', project, ...reporters);
  const counts = JSON.parse(readFileSync(report, 'utf8')) as {
    numPassedTests: number;
    numFailedTests: number;
  };
  passed += counts.numPassedTests;
  failed += counts.numFailedTests;
  return fine;
}

const fine = [
  step('Types', 'tsc', '--noEmit'),
  step('Style and import rules', 'biome', 'check', '--error-on-warnings', '.'),
  tests('Rules, stores and the server', 'unit'),
  step('The client builds', 'vite', 'build', '--logLevel', 'warn') &&
    [tests('Journeys in a real browser', 'journeys'), tests('Journeys through 3D rooms', 'rooms')].every(
      Boolean,
    ),
].every(Boolean);

rmSync(scratch, { recursive: true });
console.log(`\n${passed} passed, ${failed} failed`);
process.exit(fine ? 0 : 1);
