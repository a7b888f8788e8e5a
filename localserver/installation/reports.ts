import type { reportEndpoints } from '#contract/installation/reports.ts';
import { either, number, oneOf, optional, record, text } from '../checks.ts';
import { accountById } from '../people/directory.ts';
import { messageFor } from '../talk/access.ts';
import type { Handlers } from '../web/handlers.ts';

const reason = oneOf('spam', 'harassment', 'inappropriate', 'scam', 'other');
const note = optional(text(1000));

export const reportHandlers = {
  report({ database, user, body }) {
    const report = body(
      either(
        record({ kind: oneOf('user'), userId: text(), reason, note }),
        record({ kind: oneOf('message', 'dm'), messageId: number, reason, note }),
      ),
    );
    // Only what is there, and what the person can see, can be reported.
    if (report.kind === 'user') accountById(database, report.userId);
    else messageFor(database, user, report.messageId);
    database.reports.push({ report, reporterId: user.id, createdAt: new Date().toISOString() });
  },
} satisfies Handlers<typeof reportEndpoints>;
