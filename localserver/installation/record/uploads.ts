import { createHash } from 'node:crypto';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import type { ClientInfo } from '../../web/http.ts';
import type { StoredUpload } from '../installation.ts';
import { logEvent } from './auditLog.ts';
import { checkFile } from './fileChecks.ts';

type Uploaded = {
  readonly path: string;
  readonly name: string;
  readonly type: string;
  readonly bytes: Uint8Array;
  readonly at?: string;
};

/** Records who uploaded a file, and what was found in it. */
export function recordUpload(database: Database, user: Account, client: ClientInfo, file: Uploaded) {
  const { bytes, at, ...named } = file;
  const { uploads } = database.installation;
  const { flag, flagDetail } = checkFile(file.type, bytes);
  uploads.set(file.path, {
    ...named,
    id: uploads.size + 1,
    userId: user.id,
    size: bytes.length,
    createdAt: at ?? new Date().toISOString(),
    sha256: createHash('sha256').update(bytes).digest('hex'),
    flag,
    flagDetail,
    isQuarantined: false,
    deletedAt: null,
  });
  if (flag === 'type_mismatch' || flag === 'archive_executable')
    logEvent(database, `upload.${flag}`, { actor: user, client, detail: file.name, at });
}

const POSTER = '.poster.jpg';

/** True if the file is kept but can't be opened. The preview picture of a video is treated like the video. */
export function isWithheld({ installation: { uploads } }: Database, path: string): boolean {
  if (!path.endsWith(POSTER)) return uploads.get(path)?.isQuarantined ?? false;
  const stem = path.slice(0, -POSTER.length);
  return [...uploads.values()].some(one => one.isQuarantined && one.path.startsWith(`${stem}.`));
}

/** True if a file was flagged and everyone can still open it. */
export const isOpenProblem = ({ flag, isQuarantined, deletedAt }: StoredUpload): boolean =>
  flag !== null && !isQuarantined && !deletedAt;

/** Deletes a file. The record of its upload stays. */
export function deleteFile({ files, installation }: Database, path: string) {
  files.delete(path);
  files.delete(path.replace(/\.\w+$/, POSTER));
  const upload = installation.uploads.get(path);
  if (upload) Object.assign(upload, { deletedAt: new Date().toISOString(), isQuarantined: false });
}
