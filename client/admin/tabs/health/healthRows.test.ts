/*
 * Checks the tone of single health rows by changing one part of a baseline report at a time. Each
 * case merges its change over the baseline, builds the sections and looks the row up by its label.
 */
import { expect, test } from 'vitest';
import type { AppHealth } from '#contract/installation/adminRecords.ts';
import { getHealthSections } from './healthRows.ts';

/**
 * Two values sit exactly on their limits: 20 waiting uploads, and 10 free of 100 bytes. Neither
 * may be marked yet, so the cases with 21 and 9 show where marking starts.
 */
const HEALTH: AppHealth = {
  app: {
    version: '2.8.0',
    environment: 'Production',
    startedAt: '2026-01-01T00:00:00Z',
    memoryBytes: 1,
    onlineUsers: 1,
    liveConnections: 1,
    uploadsWaitingForScan: 20,
  },
  database: { ok: true, roundTripMs: 4, error: null, sizeBytes: null, pendingMigrations: 0 },
  disk: { freeBytes: 10, totalBytes: 100, drive: '/' },
  email: { configured: true, sent: 3, failed: 0, lastFailureAt: null },
  push: { enabled: false, sent: 0, failed: 0 },
  calls: { turnServers: 1, turnSecretSet: false },
  music: { ytDlp: '1', ffmpeg: '2', pinned: true },
  crashes: { total: 0, lastAt: null },
  errors: { today: 0, recent: [] },
};

// The change replaces whole top-level parts, because the merge is shallow. That is why the upload
// and email cases spread the baseline part before changing one field in it.
test.each<[string, Partial<AppHealth>, string | undefined]>([
  ['Uploads waiting for a scan', {}, undefined],
  ['Uploads waiting for a scan', { app: { ...HEALTH.app, uploadsWaitingForScan: 21 } }, 'warn'],
  ['Disk free', {}, undefined],
  ['Disk free', { disk: { freeBytes: 9, totalBytes: 100, drive: '/' } }, 'bad'],
  ['Disk free', { disk: null }, undefined],
  ['Email', {}, 'ok'],
  ['Email', { email: { ...HEALTH.email, failed: 1 } }, 'warn'],
  ['Phone push', {}, 'warn'],
  ['Voice relay (TURN)', {}, 'warn'],
])('%s with %o is marked %s', (label, change, tone) => {
  const rows = getHealthSections({ ...HEALTH, ...change }).flatMap(section => section.rows);
  expect(rows.find(row => row.label === label)?.tone).toBe(tone);
});
