/** `npm test`: runs all checks, the quickest first. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { findChromium } from './chromium.ts';

const scratch = mkdtempSync(join(tmpdir(), 'quorvel-test-'));
const env = { ...process.env, CHROMIUM: findChromium() };
const results = new Map<string, TestFile>();
/** Each step that failed, with its files, even if it passed when repeated. */
const failed: string[] = [];

function step(title: string, ...command: string[]): boolean {
  console.log(`\n${title}`);
  const { status } = spawnSync('npx', ['--no-install', ...command], { env, stdio: 'inherit' });
  if (status !== 0) failed.push(title);
  return status === 0;
}

type TestFile = {
  readonly name: string;
  readonly status: 'passed' | 'failed';
  readonly assertionResults: readonly { readonly status: string }[];
};

function run(title: string, project: string, ...options: string[]): { fine: boolean; failures: string[] } {
  const report = join(scratch, `${project}.json`);
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const fine = step(title, 'vitest', 'run', '--project', project, ...reporters, ...options);
  const files = (JSON.parse(readFileSync(report, 'utf8')) as { testResults: TestFile[] }).testResults;
  for (const file of files) results.set(file.name, file);
  return { fine, failures: files.filter(file => file.status === 'failed').map(file => file.name) };
}

/**
 * Runs the tests of a project. On a busy machine, tests with real browsers, microphones and dropped connections sometimes
 * fail by chance, so files that failed run again on their own. A real fault fails twice. An error outside any test, such as
 * in a timer, names no file. Then everything runs again.
 */
function tests(title: string, project: string): boolean {
  const { fine, failures } = run(title, project);
  if (fine) return true;
  const alone = failures.length > 0 ? ['--maxWorkers=1', ...failures] : [];
  const again = run(`${title}: what failed, once more`, project, ...alone);
  for (const file of failures) {
    const outcome = again.failures.includes(file) ? '(failed twice)' : '(passed when repeated)';
    failed.push(`  ${relative('', file)} ${outcome}`);
  }
  return again.fine;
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
const outcomes = [...results.values()].flatMap(file => file.assertionResults.map(test => test.status));
const count = (status: string) => outcomes.filter(outcome => outcome === status).length;
if (failed.length > 0) console.log(['\nFailed at some time:', ...failed].join('\n'));
console.log(`\n${count('passed')} passed, ${count('failed')} failed`);
process.exit(fine ? 0 : 1);
