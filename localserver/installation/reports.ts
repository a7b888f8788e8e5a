import type { Report, reportEndpoints } from '#contract/installation/reports.ts';
import { either, number, oneOf, optional, record, text } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import { getMessageFor } from '../messages/access.ts';
import type { StoredMessage } from '../messages/stored.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { findChannel } from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import { logEvent } from './record/auditLog.ts';
import type { StoredReport } from './stored.ts';

const reason = oneOf('spam', 'harassment', 'inappropriate', 'scam', 'other');
const note = optional(text(1000));

function describeLocation(database: Database, { chatId }: StoredMessage): string {
  const place = findChannel(database, chatId);
  return place ? `#${place.channel.name} in ${place.server.info.name}` : 'Direct message';
}

type Subject = Pick<StoredReport, 'targetId' | 'where' | 'copy'>;

/**
 * Returns what a report is about, with a copy that remains when the message is deleted. Rejects reports about
 * anything that the user can't see.
 */
function getSubject(database: Database, user: Account, report: Report): Subject {
  if (report.kind === 'user')
    return { targetId: getAccount(database, report.userId).id, where: 'Profile', copy: null };
  const message = getMessageFor(database, user, report.messageId);
  const { authorId, content, attachment } = message;
  return { targetId: authorId, where: describeLocation(database, message), copy: { content, attachment } };
}

export const reportHandlers = {
  report({ database, user, client, body }) {
    const report = body(
      either(
        record({ kind: oneOf('user'), userId: text(), reason, note }),
        record({ kind: oneOf('message', 'dm'), messageId: number, reason, note }),
      ),
    );
    const subject = getSubject(database, user, report);
    database.reports.push({
      ...subject,
      id: database.reports.length + 1,
      report,
      reporterId: user.id,
      createdAt: new Date().toISOString(),
      closed: null,
    });
    const target = getAccount(database, subject.targetId);
    logEvent(database, 'report.created', { actor: user, target, client });
  },
} satisfies Handlers<typeof reportEndpoints>;
