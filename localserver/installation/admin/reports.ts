/*
 * Lists the reports people made and lets an admin close them, optionally removing the reported
 * message. A report is open as long as `closed` isn't set, and closing fills it once with the
 * outcome, the admin and the time. The list shows the copy stored with the report, so the content
 * stays readable after the message itself is gone.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import type { AdminReport } from '#contract/installation/adminRecords.ts';
import { flag, oneOf, record, text } from '#rules/checks.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import { sendDeleted } from '../../messages/sendChanges.ts';
import { removeMessage } from '../../messages/store.ts';
import { getAccount } from '../../people/directory.ts';
import type { Handlers } from '../../web/handlers.ts';
import { logEvent } from '../record/auditLog.ts';
import type { StoredReport } from '../stored.ts';
import { getUserName } from './people.ts';

const PAGE = 25;

const filterCheck = oneOf('open', 'closed', 'all');

/**
 * Gives undefined both for a report about a person, which has no message, and for a message that
 * no longer exists. `contentLive` is false in both cases.
 */
const getReportedMessage = ({ messageById }: Database, { report }: StoredReport) =>
  report.kind === 'user' ? undefined : messageById.get(report.messageId);

/**
 * `reportsAgainst` counts open and closed reports about the same person, this one included, so it
 * is at least 1 for a stored report. `||` turns an empty note or content into null, where `??`
 * would keep the empty text.
 */
function toAdminReport(database: Database, stored: StoredReport): AdminReport {
  const { id, report, targetId, where, createdAt, copy, closed } = stored;
  return {
    id,
    status: closed?.outcome ?? 'open',
    reason: report.reason,
    kind: report.kind,
    targetUserId: targetId,
    targetName: getUserName(database, targetId) ?? 'unknown',
    targetDisabled: database.accounts.get(targetId)?.isDisabled ?? false,
    reportsAgainst: database.reports.filter(one => one.targetId === targetId).length,
    where,
    reporterName: getUserName(database, stored.reporterId),
    createdAt,
    note: report.note || null,
    content: copy?.content || null,
    hasAttachment: Boolean(copy?.attachment),
    attachmentName: copy?.attachment?.name ?? null,
    attachmentType: copy?.attachment?.type ?? null,
    contentLive: getReportedMessage(database, stored) !== undefined,
    closedBy: getUserName(database, closed?.byId),
    closedAt: closed?.at ?? null,
    resolution: closed?.note ?? null,
  };
}

/** Deletes the reported message for everyone. Its file is kept as evidence, but can no longer be opened. */
function removeContent(database: Database, stored: StoredReport) {
  const message = getReportedMessage(database, stored);
  // Thrown before anything is changed, so the report also stays open.
  if (!message) throw new Refusal(409, 'That message has already been deleted.');
  removeMessage(database, message);
  sendDeleted(database, message);
  // The attachment's address serves as the key of its upload record. The message object is still
  // readable here although it has left the store.
  const upload = database.installation.uploads.get(message.attachment?.url ?? '');
  if (upload) upload.isQuarantined = true;
}

export const adminReportHandlers = {
  adminReports({ database, query: { status, before = 'Infinity' } }) {
    const filter = filterCheck(status, 'The filter');
    // The page is cut from the end of the matches and reversed, so the list needs reports to be
    // stored with rising ids. `open` counts all open reports, whatever the filter or page.
    const found = database.reports.filter(
      ({ id, closed }) =>
        id < Number(before) && (filter === 'all' || (closed ? 'closed' : 'open') === filter),
    );
    return {
      reports: found
        .slice(-PAGE)
        .reverse()
        .map(report => toAdminReport(database, report)),
      open: database.reports.filter(({ closed }) => !closed).length,
      more: found.length > PAGE,
    };
  },

  adminCloseReport({ database, user, client, path, body }) {
    const given = body(
      record({ outcome: oneOf('dismissed', 'resolved'), note: text(300), removeContent: flag }),
    );
    const stored = database.reports.find(({ id }) => id === Number(path.reportId));
    if (!stored || stored.closed) throw new Refusal(409, 'That report has already been closed.');
    // Shared by both log entries, so removing content and closing the report name the same person
    // and note.
    const note = { actor: user, target: getAccount(database, stored.targetId), detail: given.note, client };
    // Removal comes before closing: if the message is already gone, the refusal leaves the report
    // open, and it can still be closed without `removeContent`.
    if (given.removeContent) {
      removeContent(database, stored);
      logEvent(database, 'admin.content_removed', note);
    }
    const at = new Date().toISOString();
    stored.closed = { outcome: given.outcome, byId: user.id, at, note: given.note || null };
    // The outcome becomes part of the event type, for example `admin.report_dismissed`, so a new
    // outcome also needs its own audit type.
    logEvent(database, `admin.report_${given.outcome}`, note);
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
