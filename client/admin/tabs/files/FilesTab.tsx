/*
 * Lists uploaded files with a filter, a search and paging, and lets an admin release, quarantine,
 * delete or scan them again. The filter and the trimmed search text form the key of the loaded
 * list, so changing either starts from the first page. For a row, the tab builds a function bound
 * to that file's id; the row's buttons call it directly for a scan, or through a confirmation
 * dialog for the other actions. Each action reloads the list when it settles, and the totals above
 * the table come from the same response as the rows.
 */
import { FileSearch, ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import type { AdminFile, AdminFileAction, AdminFileFilter } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { adminApi, SEARCH_PAUSE_MS } from '../../adminApi.ts';
import { ActionButton } from '../../parts/ActionButton.tsx';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { type ConfirmRequest, useConfirm } from '../../parts/AskDialog.tsx';
import { LoadedTable } from '../../parts/LoadedView.tsx';
import { LoadOlder } from '../../parts/LoadOlder.tsx';
import layout from '../../parts/parts.module.css';
import { getLabelWithCount, TabPage, Toolbar } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatBytes } from '../../words/formats.ts';
import { FILE_COLUMNS } from './fileColumns.tsx';

type FilesTabProps = { readonly run: AdminCall; readonly initial: AdminFileFilter };

/**
 * An action on one file, with the file already bound by actOn. acceptRisk has the literal type
 * true, so a caller either states the acceptance or leaves it out.
 */
type Act = (action: AdminFileAction, body?: { readonly acceptRisk?: true }) => Promise<void>;

/**
 * Builds the question for lifting a quarantine. A file flagged as malware gets a stronger warning,
 * a checkbox text and acceptRisk in the request; a file with another flag, or none, gets a plain
 * question that is not styled as dangerous.
 */
function createReleaseRequest({ originalName, flag }: AdminFile, act: Act): ConfirmRequest {
  const title = `Release ${originalName}?`;
  return flag === 'malware'
    ? {
        title,
        body: 'Microsoft Defender called this file a threat. Releasing it lets anyone with the link download it again.',
        label: 'Release anyway',
        check: 'I accept the risk',
        // This is the one place that sends acceptRisk, so the request tells the server that the
        // warning was shown and accepted.
        run: () => act('release', { acceptRisk: true }),
      }
    : {
        title,
        body: 'The file can be downloaded through its link again.',
        label: 'Release',
        danger: false,
        run: () => act('release'),
      };
}

type FileActionsProps = { readonly file: AdminFile; ask(request: ConfirmRequest): void; readonly act: Act };

/**
 * Offers Release or Quarantine depending on the file's present state, and Delete in both. "Scan
 * again" appears for a file outside quarantine whose last result is not 'clean', which includes a
 * file with no result yet.
 */
function FileActions({ file, ask, act }: FileActionsProps) {
  const { originalName, quarantined, scanResult } = file;
  return (
    <span className={layout.rowActions}>
      {quarantined ? (
        <Button kind="quiet" size="small" onClick={() => ask(createReleaseRequest(file, act))}>
          Release
        </Button>
      ) : (
        <Button
          kind="quiet"
          size="small"
          onClick={() =>
            ask({
              title: `Quarantine ${originalName}?`,
              body: 'The file stops loading everywhere it was shared until you release it. The message itself stays.',
              label: 'Quarantine',
              run: () => act('quarantine'),
            })
          }
        >
          Quarantine
        </Button>
      )}
      <Button
        kind="quiet"
        size="small"
        onClick={() =>
          ask({
            title: `Delete ${originalName}?`,
            body: 'The file is removed from the server for good. Messages that used it show a broken attachment. The record stays in this list.',
            label: 'Delete file',
            // The server is asked to remove the content while the record stays, so the row can
            // still be listed, but without these buttons once deletedAt is set.
            run: () => act('delete'),
          })
        }
      >
        Delete
      </Button>
      {!quarantined && scanResult !== 'clean' && (
        <ActionButton
          kind="quiet"
          size="small"
          label="Scan again"
          errorText="Could not scan the files."
          act={() => act('rescan')}
        />
      )}
    </span>
  );
}

/** Uploaded files, with the results of the server's scans. */
export function FilesTab({ run, initial }: FilesTabProps) {
  const [filter, setFilter] = useState(initial);
  const [search, setSearch] = useState('');
  const { ask, dialog } = useConfirm();
  // Trimmed before it goes into the key, so typing a space after a word does not start a new
  // search.
  const query = search.trim();
  const question = JSON.stringify([filter, query]);
  // Takes the filter and query of the current render. Called without an id it loads the first
  // page, with an id the files that follow that one in the list.
  const page = (before?: AdminFile['id']) => run(token => adminApi.adminFiles(token, filter, query, before));
  // A search text waits for the pause before loading, so a request is not sent for every key
  // pressed. With an empty query the pause is 0, so clearing the search or switching the filter
  // without one loads at once.
  const list = useLoaded(question, {
    load: () => page(),
    pauseMs: query ? SEARCH_PAUSE_MS : 0,
    lingers: true,
  });
  const { data } = list;
  // Undefined until the first response arrives; the filter labels are then built without a known
  // count and the summary line is left out.
  const totals = data?.totals;

  // Takes the file first and the action later, so a row and its dialogs need not know the id or
  // the session. The reload also follows a failed action, since the server may have carried it out
  // before the response was lost.
  const actOn =
    ({ id }: AdminFile): Act =>
    (action, body) =>
      run(token => adminApi.adminFileAction(token, id, action, body)).finally(list.reload);

  return (
    <TabPage isEarlier={list.isEarlier}>
      <Toolbar>
        <SearchField
          label="Search files"
          placeholder="File name, uploader or SHA-256"
          maxLength={64}
          value={search}
          onChange={setSearch}
        />
        <Segmented
          label="Show"
          value={filter}
          onChange={setFilter}
          choices={[
            ['flagged', getLabelWithCount('Flagged', totals?.flagged)],
            ['quarantined', getLabelWithCount('Quarantined', totals?.quarantined)],
            ['unscanned', 'Not scanned'],
            ['all', getLabelWithCount('All', totals?.files)],
            ['deleted', 'Deleted'],
          ]}
        />
      </Toolbar>
      {totals && (
        <p className="hint">
          {totals.files.toLocaleString()} files, {formatBytes(totals.bytes)} recorded since upload records
          began. Names, types and hashes only: the console never opens a file.
        </p>
      )}
      {data && data.topUsers.length > 0 && (
        <p className={layout.tags}>
          {data.topUsers.map(({ userId, userName, files, bytes }) => (
            <Tag key={userId} size="large">
              {userName ? `@${userName}` : 'unknown'} · {files.toLocaleString()} · {formatBytes(bytes)}
            </Tag>
          ))}
        </p>
      )}
      <LoadedTable
        label="Files"
        columns={FILE_COLUMNS}
        from={{ ...list, data: data?.files }}
        getId={({ id }) => String(id)}
        actions={file => !file.deletedAt && <FileActions file={file} ask={ask} act={actOn(file)} />}
        empty={
          filter === 'flagged' ? (
            <AdminEmptyState
              icon={<ShieldCheck />}
              tone="ok"
              title="Nothing flagged"
              hint="Files with the wrong type, programs inside archives or a Defender threat show up here."
            />
          ) : (
            <AdminEmptyState icon={<FileSearch />} title="No files here" />
          )
        }
      />
      <LoadOlder
        key={question}
        when={data?.more}
        onLoad={() =>
          list.extend(async shown => {
            // Uses the last file shown as the cursor; an empty list gives undefined and so asks
            // for the first page.
            const older = await page(shown.files.at(-1)?.id);
            // Spreading the shown data first keeps the totals and top uploaders of the first page.
            // The files are joined and "more" is taken from the older page, which knows whether
            // anything is left.
            return { ...shown, files: [...shown.files, ...older.files], more: older.more };
          })
        }
      />
      {dialog}
    </TabPage>
  );
}
