/*
 * Draws one report: its subject, reporter, reason and note, then buttons while it is open or a
 * closing line afterwards. The card changes nothing itself, since each button only calls a handler
 * from its parent. A report about a message also shows the copied text and may offer removal,
 * while a report about an account has neither.
 */
import { Check, Paperclip, X } from 'lucide-react';
import type { AdminReport } from '#contract/installation/adminRecords.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { formatRelative, formatRelativeInside } from '../../words/formats.ts';
import styles from './reports.module.css';

/**
 * Keyed by plain strings, so the lookup can miss. The card then shows the raw reason instead of an
 * empty tag.
 */
const REPORT_REASONS: Readonly<Record<string, string>> = {
  spam: 'Spam',
  harassment: 'Harassment',
  inappropriate: 'Inappropriate',
  scam: 'Scam or dangerous file',
  other: 'Other',
};

type ReportCardProps = {
  readonly report: AdminReport;
  /**
   * The handlers take no arguments, so the parent has to bind each one to the right report.
   */
  onDismiss(): void;
  onResolve(): void;
  onRemove(): void;
  onDisable(): void;
};

export function ReportCard({ report, onDismiss, onResolve, onRemove, onDisable }: ReportCardProps) {
  // `reportsAgainst` gets a tag only above 1: a value of 2 reads "2 reports about them".
  // `targetDisabled` adds a tag and also takes away the button that disables the account.
  const { status, kind, targetName, note, reportsAgainst, targetDisabled } = report;
  const isOpen = status === 'open';
  // Every kind other than `user` is drawn as a message report.
  const isAboutAccount = kind === 'user';
  return (
    <article className={joinClasses('card', styles.report, isOpen && styles.open)}>
      <b className="heading">{isAboutAccount ? `Account @${targetName}` : `Message from @${targetName}`}</b>
      <small>
        {report.where} · reported by {report.reporterName ? `@${report.reporterName}` : 'unknown'} ·{' '}
        {formatRelative(report.createdAt)}
      </small>
      <p className={styles.tags}>
        <Tag size="large" kind="warn">
          {REPORT_REASONS[report.reason] ?? report.reason}
        </Tag>
        {reportsAgainst > 1 && <Tag size="large">{reportsAgainst} reports about them</Tag>}
        {targetDisabled && (
          <Tag size="large" kind="bad">
            Disabled
          </Tag>
        )}
      </p>
      {!isAboutAccount && <Copy report={report} />}
      {note && <p className={styles.note}>“{note}”</p>}
      {isOpen ? (
        <footer>
          <Button onClick={onDismiss}>Dismiss</Button>
          <Button onClick={onResolve}>Resolve</Button>
          {!isAboutAccount && report.contentLive && (
            <Button kind="danger" onClick={onRemove}>
              Remove message
            </Button>
          )}
          {!targetDisabled && (
            <Button kind="danger" onClick={onDisable}>
              Disable @{targetName}
            </Button>
          )}
        </footer>
      ) : (
        <Closing report={report} />
      )}
    </article>
  );
}

/** A copy of the reported message, made at the time of the report. */
function Copy({ report }: Pick<ReportCardProps, 'report'>) {
  // When `contentLive` is false the copy stays readable with a remark below it, and the card
  // leaves out its removal button. Empty content reads "No text", so a message that had only an
  // attachment is still recognizable.
  const { content, hasAttachment, attachmentName, attachmentType, contentLive } = report;
  return (
    <blockquote>
      {content || <em>No text</em>}
      {hasAttachment && (
        <small>
          <Paperclip className="icon-tiny" />
          Attachment: {attachmentName ?? 'file'} ({attachmentType ?? 'unknown type'})
        </small>
      )}
      {!contentLive && <small>The message has since been deleted.</small>}
    </blockquote>
  );
}

/**
 * Rendered only for reports that are not open, which is why two wordings are enough: any status
 * other than `resolved` reads as dismissed. A missing closer becomes "unknown", and an empty
 * resolution drops the colon as well.
 */
function Closing({ report: { status, closedBy, closedAt, resolution } }: Pick<ReportCardProps, 'report'>) {
  const isResolved = status === 'resolved';
  return (
    <footer className={styles.closing}>
      {isResolved ? <Check className="icon-small" /> : <X className="icon-small" />}
      <span className="grow">
        {isResolved ? 'Resolved' : 'Dismissed'} by {closedBy ? `@${closedBy}` : 'unknown'}{' '}
        {formatRelativeInside(closedAt)}
        {resolution && `: ${resolution}`}
      </span>
    </footer>
  );
}
