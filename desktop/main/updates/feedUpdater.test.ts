/*
 * Runs the real Linux updater from `electron-updater` against a local HTTP server, up to the
 * replaced program file. `publish` sets what the server hands out, `feed` starts the server and
 * returns its address, and `installed` builds the updater around a small script that stands for
 * the program. The tests then follow `updates.status()` and read the script to see whether it was
 * replaced.
 */
import { createHash } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { createRequire } from 'node:module';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { DownloadOptions } from 'builder-util-runtime';
import type { AppImageUpdater, AppUpdater } from 'electron-updater';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { feedUpdater } from './feedUpdater.ts';
import { updater } from './updater.ts';

const require = createRequire(import.meta.url);
// The updater imports Electron when it loads, but uses almost none of it in this test.
const electron = require.resolve('electron');
// Node returns the `exports` of a cached module without running its file. The entry must be in
// place before `installed` requires the updater, which would otherwise load the real Electron
// package.
require.cache[electron] = Object.assign(new (require('node:module').Module)(electron), {
  exports: { autoUpdater: new EventEmitter() },
  loaded: true,
});

let dir = '';
/**
 * Set by `feed`, so that the server is closed even if a test fails.
 */
let close: (() => void) | undefined;
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'quorvel-feed-'));
});
afterEach(() => {
  vi.unstubAllEnvs();
  close?.();
  rmSync(dir, { recursive: true });
});

/** The files in the update feed, by name. */
let files: Record<string, string> = {};

/** Publishes a version. The feed contains the hash of `hashed`. */
function publish(version: string, program: string, hashed = program): void {
  // The feed states SHA-512 hashes in base64. If `hashed` differs from `program`, the download
  // fails its check.
  const sha512 = createHash('sha512').update(hashed).digest('base64');
  const file = `Quorvel-${version}.AppImage`;
  files = {
    'latest-linux.yml': `version: ${version}\nfiles:\n  - url: ${file}\n    sha512: ${sha512}\n    size: ${program.length}\npath: ${file}\nsha512: ${sha512}\n`,
    [file]: program,
  };
}

async function feed(): Promise<string> {
  const server = createServer(({ url = '' }, response) => {
    // Only the path selects the file, so a query doesn't matter: `/latest-linux.yml?x=1` finds
    // `latest-linux.yml`. An unknown name gets an empty 404 response.
    const body = files[new URL(url, 'http://feed').pathname.slice(1)];
    response.writeHead(body ? 200 : 404, { 'Content-Length': body?.length ?? 0 }).end(body);
  });
  // Port 0 lets the system pick a free port, so the address can be read only once the server is
  // listening.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  close = () => server.close();
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Replaces Electron's network with Node's. Requests and checks are the same. */
function plainNetwork() {
  const { NodeHttpExecutor } = require('builder-util/out/nodeHttpExecutor.js');
  const { configureRequestOptions, configureRequestUrl } = require('builder-util-runtime');
  const network = new NodeHttpExecutor();
  return Object.assign(network, {
    download(url: URL, destination: string, options: DownloadOptions) {
      // The two configure functions fill in this object: first the address, then the remaining
      // request options.
      const request = { headers: options.headers ?? undefined };
      configureRequestUrl(url, request);
      configureRequestOptions(request);
      return options.cancellationToken.createPromise<string>((resolve, reject, onCancel) => {
        // Errors from the download, including a wrong hash, arrive here and reject the promise.
        const callback = (error: Error | null) => (error ? reject(error) : resolve(destination));
        network.doDownload(request, { destination, options, onCancel, callback, responseHandler: null }, 0);
      });
    },
  });
}

/** The installed program, version 1.0.0, with the real updater. */
function installed(feed: string) {
  const program = join(dir, 'Quorvel.AppImage');
  writeFileSync(program, '#!/bin/sh\n');
  // The updater takes the path of the program from `APPIMAGE` and replaces the file there.
  vi.stubEnv('APPIMAGE', program);
  const { AppImageUpdater } = require('electron-updater/out/AppImageUpdater.js');
  const quit = vi.fn();
  const log: string[] = [];
  const auto: AppImageUpdater = new AppImageUpdater(
    { provider: 'generic', url: feed },
    {
      version: '1.0.0',
      name: 'Quorvel',
      isPackaged: true,
      appUpdateConfigPath: join(dir, 'app-update.yml'),
      userDataPath: dir,
      baseCachePath: join(dir, 'cache'),
      whenReady: () => Promise.resolve(),
      relaunch: vi.fn(),
      quit,
      onQuit: vi.fn(),
    },
  );
  // The updater reads the name of its cache folder from this file before it downloads.
  writeFileSync(
    join(dir, 'app-update.yml'),
    `provider: generic\nurl: ${feed}\nupdaterCacheDirName: quorvel\n`,
  );
  // Without differential downloads the whole file is fetched, so the feed needs no block maps.
  Object.assign(auto, { httpExecutor: plainNetwork(), disableDifferentialDownload: true });
  // The feed is set again because its provider keeps the network that it was created with. The one
  // from the constructor would still use Electron's.
  auto.setFeedURL({ provider: 'generic', url: feed });
  const updates = updater({
    auto: feedUpdater(auto as AppUpdater),
    version: '1.0.0',
    attemptFile: join(dir, 'update-attempt.json'),
    log: (...line) => log.push(line.join(' ')),
    send: vi.fn(),
  });
  return { program, quit, log, updates };
}

/** These tests install an update the way Linux does: by replacing the program's file and starting it. */
const onLinux = test.runIf(process.platform === 'linux');

onLinux('installs and starts an update from the feed', async () => {
  // The published program is a script that writes this file, which proves that the update was
  // started and not just saved.
  const note = join(dir, 'started');
  publish('1.1.0', `#!/bin/sh\necho 1.1.0 > '${note}'\n`);
  const { program, updates } = installed(await feed());
  // Nothing holds the update here, so it is installed after the download without a call to
  // `install`.
  updates.start();
  await expect.poll(() => existsSync(note)).toBe(true);
  expect(readFileSync(program, 'utf8')).toContain('echo 1.1.0');
  expect(JSON.parse(readFileSync(join(dir, 'update-attempt.json'), 'utf8')).to).toBe('1.1.0');
  updates.stop();
});

onLinux('does not install a download with the wrong hash', async () => {
  publish('1.1.0', '#!/bin/sh\nexit 1\n', 'something else');
  const { program, updates, quit, log } = installed(await feed());
  updates.start();
  await expect.poll(() => updates.status()?.state).toBe('error');
  expect(log.join()).toContain('sha512 checksum mismatch');
  // After a failed download there is nothing to install: the program must neither quit nor change
  // its file.
  updates.install();
  expect([quit.mock.calls.length, readFileSync(program, 'utf8')]).toEqual([0, '#!/bin/sh\n']);
  updates.stop();
});

onLinux(
  'does not install an update that a newer one is replacing, even if the newer download fails',
  async () => {
    publish('1.1.0', '#!/bin/sh\n# 1.1.0\n');
    const { program, updates } = installed(await feed());
    // The hold keeps 1.1.0 at `downloaded`, which leaves time to publish a newer version before it
    // is installed.
    updates.hold(true);
    updates.start();
    await expect.poll(() => updates.status()?.state).toBe('downloaded');
    // The hash belongs to another text, so 1.2.0 is found but its download fails.
    publish('1.2.0', '#!/bin/sh\n# 1.2.0\n', 'something else');
    await updates.check();
    await expect.poll(() => updates.status()?.state).toBe('error');
    // The download of 1.1.0 had succeeded, but finding 1.2.0 ruled it out, so the program's file
    // stays as it was.
    updates.install();
    expect(readFileSync(program, 'utf8')).toBe('#!/bin/sh\n');

    // The same version with the right hash can still be downloaded after the failure. The hold
    // still applies, so it stops at `downloaded`.
    publish('1.2.0', '#!/bin/sh\n# 1.2.0\n');
    await updates.check();
    await expect.poll(() => updates.status()).toEqual({ state: 'downloaded', version: '1.2.0' });
    updates.stop();
  },
);
