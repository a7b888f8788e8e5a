/*
 * Lists uploaded files for the admin console, acts on single files, and measures and frees
 * storage. Upload records live in `database.installation.uploads` and stored bytes in
 * `database.files`; both are looked up by path, and a record can remain after its bytes are gone.
 * A listing runs the records through a state filter, a text search and an id limit, then converts
 * one page of matches, while the totals and top uploaders ignore the filter. Actions that change
 * something write to the audit log after the change.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import type { AdminFile, AdminFileFilter } from '#contract/installation/adminRecords.ts';
import { oneOf, optional, record } from '#rules/checks.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { isTrue, Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { Handlers } from '../../web/handlers.ts';
import type { StoredUpload } from '../installation.ts';
import { logEvent } from '../record/auditLog.ts';
import { deleteFile, isOpenProblem } from '../record/uploads.ts';
import { findUnusedFiles } from '../record/usedFiles.ts';
import { getUserName } from './people.ts';

const PAGE = 50;
const MAX_UPLOADERS = 5;
const MAX_BYTES = 20 * 1024 ** 3;
/** New files are not cleaned up, because the message they belong to may not have been sent yet. */
const JUST_UPLOADED_MS = 10 * 60_000;

const filterCheck = oneOf('flagged', 'quarantined', 'unscanned', 'all', 'deleted');
const actionCheck = oneOf('quarantine', 'release', 'delete', 'rescan');

/**
 * One predicate per filter name. `flagged` and `quarantined` are also reused for the totals, so
 * changing either changes both the list and the number shown for it.
 */
const FITS: Record<AdminFileFilter, (upload: StoredUpload) => boolean> = {
  flagged: isOpenProblem,
  quarantined: ({ isQuarantined }) => isQuarantined,
  // There is no scanner, so no file has been scanned.
  unscanned: ({ deletedAt }) => !deletedAt,
  all: () => true,
  deleted: ({ deletedAt }) => deletedAt !== null,
};

/**
 * `copies` must hold the hash counts of all uploads. The upload counts itself there, so one is
 * subtracted: a hash that occurs 3 times gives `sameHash` 2, and a unique one gives 0.
 */
function toAdminFile(
  database: Database,
  upload: StoredUpload,
  copies: ReadonlyMap<string, number>,
): AdminFile {
  const { id, name, type, userId, size, createdAt, path, deletedAt, isQuarantined } = upload;
  return {
    id,
    originalName: name,
    contentType: type,
    userName: getUserName(database, userId),
    size,
    createdAt,
    onDisk: database.files.has(path),
    deletedAt,
    quarantined: isQuarantined,
    flag: upload.flag,
    flagDetail: upload.flagDetail,
    scanResult: 'unavailable',
    sha256: upload.sha256,
    sameHash: (copies.get(upload.sha256) ?? 1) - 1,
  };
}

/**
 * Adds up files and bytes per uploader, skipping deleted uploads, so someone whose uploads are all
 * deleted isn't listed. The order is by bytes, not by number of files, and names are attached
 * before the cut to `MAX_UPLOADERS`.
 */
function topUsers(database: Database, uploads: readonly StoredUpload[]) {
  const users = new Map<string, { files: number; bytes: number }>();
  for (const { userId, size, deletedAt } of uploads) {
    if (deletedAt) continue;
    const { files, bytes } = users.get(userId) ?? { files: 0, bytes: 0 };
    users.set(userId, { files: files + 1, bytes: bytes + size });
  }
  return [...users]
    .map(([userId, used]) => ({ userId, userName: getUserName(database, userId), ...used }))
    .sort((one, other) => other.bytes - one.bytes)
    .slice(0, MAX_UPLOADERS);
}

export const fileHandlers = {
  adminFiles({ database, query: { filter, search = '', before = 'Infinity' } }) {
    const fits = FITS[filterCheck(filter, 'The filter')];
    const finds = createTextFilter(search);
    const uploads = [...database.installation.uploads.values()];
    // Counted over every record, not only the matches, so that a copy hidden by the filter still
    // shows up in `sameHash`.
    const copies = new Map<string, number>();
    for (const { sha256 } of uploads) copies.set(sha256, (copies.get(sha256) ?? 0) + 1);
    // Without `before`, `Number('Infinity')` lets every id through, which gives the first page.
    // The text search covers the file name, the uploader's name and the hash.
    const found = uploads.filter(
      upload =>
        upload.id < Number(before) &&
        fits(upload) &&
        finds(upload.name, getUserName(database, upload.userId) ?? '', upload.sha256),
    );
    const kept = uploads.filter(({ deletedAt }) => !deletedAt);
    // Matches keep the order of the map, so the page is cut from the end and reversed to put the
    // last added first. This fits the `before` limit as long as ids grow in the order of
    // insertion. With 120 matches the pages hold 50, 50 and 20, and `more` is false on the last
    // because 20 is not above 50.
    return {
      files: found
        .slice(-PAGE)
        .reverse()
        .map(upload => toAdminFile(database, upload, copies)),
      totals: {
        files: uploads.length,
        bytes: kept.reduce((sum, { size }) => sum + size, 0),
        flagged: uploads.filter(FITS.flagged).length,
        quarantined: uploads.filter(FITS.quarantined).length,
      },
      topUsers: topUsers(database, uploads),
      more: found.length > PAGE,
    };
  },

  adminFileAction({ database, user, client, path, body }) {
    const action = actionCheck(path.action, 'The action');
    const { acceptRisk } = body(record({ acceptRisk: optional(isTrue) }));
    // Requests name a file by its numeric id while the map is keyed by path, so the records are
    // searched one by one. An id that isn't a number becomes NaN, matches nothing and is refused
    // below.
    const upload = [...database.installation.uploads.values()].find(({ id }) => id === Number(path.fileId));
    if (!upload || upload.deletedAt) throw new Refusal(409, 'That file was deleted.');
    // Built before the switch, so the file name is already at hand when `deleteFile` has run.
    const note = { actor: user, detail: upload.name, client };
    switch (action) {
      case 'quarantine':
        upload.isQuarantined = true;
        logEvent(database, 'admin.file_quarantined', note);
        return;
      case 'release':
        // Only the `malware` flag needs `acceptRisk`; files with another flag or none are released
        // at once. The check comes before the change, so a refusal leaves the file quarantined.
        if (upload.flag === 'malware' && !acceptRisk) throw new Refusal(400, 'Accept the risk first.');
        upload.isQuarantined = false;
        logEvent(database, 'admin.file_released', note);
        return;
      case 'delete':
        deleteFile(database, upload.path);
        logEvent(database, 'admin.file_deleted', note);
        return;
      case 'rescan':
        // Without a scanner there is nothing to do.
        return;
    }
  },

  adminStorage({ database: { files } }) {
    const usedBytes = [...files.values()].reduce((sum, { bytes }) => sum + bytes.length, 0);
    // The percentage is rounded before it is compared, so a level can start slightly early: 15.95
    // of 20 GiB is 79.75%, which rounds to 80 and gives `warn`.
    const percent = Math.round((usedBytes / MAX_BYTES) * 100);
    const level = percent >= 95 ? 'critical' : percent >= 80 ? 'warn' : 'ok';
    return { usedBytes, maxBytes: MAX_BYTES, fileCount: files.size, level, percent } as const;
  },

  adminStorageCleanup({ database, user, client }) {
    const { uploads } = database.installation;
    // ISO times in UTC sort as text in order of time, so `createdAt` can be compared with this
    // limit directly.
    const justNow = new Date(Date.now() - JUST_UPLOADED_MS).toISOString();
    // A path without an upload record has no age to check, so it is removed whenever it is unused.
    const unused = findUnusedFiles(database).filter(path => {
      const upload = uploads.get(path);
      // Quarantined files are evidence, so they are kept.
      return !upload || (!upload.isQuarantined && upload.createdAt < justNow);
    });
    // Summed before the loop below deletes the files, because their sizes are read from
    // `database.files`. A path with no stored bytes counts as 0.
    const freedBytes = unused.reduce((sum, path) => sum + (database.files.get(path)?.bytes.length ?? 0), 0);
    for (const path of unused) deleteFile(database, path);
    logEvent(database, 'admin.storage_cleanup', { actor: user, detail: `${unused.length} files`, client });
    return { deletedFiles: unused.length, freedBytes };
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
