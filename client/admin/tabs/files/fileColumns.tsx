/*
 * Defines the columns of the file table and turns a file's flag and scan result into readable
 * tags. Most cells format a field or two in place, while the checks cell is a component of its own
 * because it combines deletion, quarantine, flag and scan state. Missing values get a text or a
 * dash, so a cell is not left blank.
 */
import type { AdminFile, FileFlag, ScanResult } from '#contract/installation/adminRecords.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import type { Column } from '#ui/rows/table/Table.tsx';
import layout from '../../parts/parts.module.css';
import { formatBytes, formatDateTime, formatRelative } from '../../words/formats.ts';
import styles from './files.module.css';

/**
 * The Record type makes a new flag in the contract a compile error here until it has a label.
 */
const FILE_FLAG_LABELS: Readonly<Record<FileFlag, string>> = {
  type_mismatch: 'Wrong type',
  archive_executable: 'Programs inside',
  malware: 'Threat',
};

const SCAN_RESULT_LABELS: Readonly<Record<ScanResult, string>> = {
  clean: 'Clean',
  threat: 'Threat',
  unavailable: 'Not scanned',
  error: 'Scan failed',
  missing: 'Gone before scan',
};

/**
 * Number of leading characters of the hash shown in the row. A SHA-256 in hex has 64, so 52 are
 * cut; the full value is in the tooltip.
 */
const HASH_LENGTH = 12;

/** Shows metadata only, never the content of a file. */
export const FILE_COLUMNS: readonly [Column<AdminFile>, ...Column<AdminFile>[]] = [
  {
    id: 'file',
    title: 'File',
    // "file gone" marks a file that is absent from disk without having been recorded as deleted. A
    // deleted file does not get it, as its absence is expected.
    cell: ({ originalName, contentType, onDisk, deletedAt }) => (
      <span className={styles.name}>
        <b className="truncate" title={originalName}>
          {originalName}
        </b>
        <small className="truncate">
          {contentType ?? 'unknown type'}
          {!onDisk && !deletedAt && ' · file gone'}
        </small>
      </span>
    ),
  },
  { id: 'from', title: 'From', cell: ({ userName }) => (userName ? `@${userName}` : '—') },
  { id: 'size', title: 'Size', isNumber: true, cell: ({ size }) => formatBytes(size) },
  {
    id: 'uploaded',
    title: 'Uploaded',
    cell: ({ createdAt }) => <span data-tip={formatDateTime(createdAt)}>{formatRelative(createdAt)}</span>,
  },
  { id: 'checks', title: 'Checks', cell: file => <Checks file={file} /> },
  {
    id: 'hash',
    title: 'SHA-256',
    isExtra: true,
    // The count appears when at least one other file has this hash: a sameHash of 2 reads "+2
    // same".
    cell: ({ sha256, sameHash }) => (
      <span className={styles.hash}>
        <code title={sha256}>{sha256.slice(0, HASH_LENGTH)}…</code>
        {sameHash > 0 && <small> +{sameHash} same</small>}
      </span>
    ),
  },
];

function Checks({ file }: { readonly file: AdminFile }) {
  // Deleted takes precedence over Quarantined, so the two tags do not appear together. The flag
  // and the scan result are shown beside them independently. Without a scan result the cell says
  // "Waiting", which differs from the result 'unavailable', shown as "Not scanned". A flag or
  // result that is not in the label tables appears as its raw value.
  const { deletedAt, quarantined, flag, flagDetail, scanResult } = file;
  return (
    <span className={styles.checks}>
      <span className={layout.tags}>
        {deletedAt ? (
          <Tag size="large">Deleted</Tag>
        ) : (
          quarantined && (
            <Tag size="large" kind="bad">
              Quarantined
            </Tag>
          )
        )}
        {flag && (
          <Tag size="large" kind={flag === 'malware' ? 'bad' : 'warn'} title={flagDetail ?? undefined}>
            {FILE_FLAG_LABELS[flag] ?? flag}
          </Tag>
        )}
        {scanResult ? (
          <Tag size="large" kind={scanResult === 'clean' ? 'ok' : undefined}>
            {SCAN_RESULT_LABELS[scanResult] ?? scanResult}
          </Tag>
        ) : (
          'Waiting'
        )}
      </span>
      {flagDetail && <small>{flagDetail}</small>}
    </span>
  );
}
