import { post } from '../endpoint.ts';

export type ReportReason = 'spam' | 'harassment' | 'inappropriate' | 'scam' | 'other';

/** A user's report to the installation's owner, about a person or a message. */
export type Report = (
  | { readonly kind: 'user'; readonly userId: string }
  | { readonly kind: 'message' | 'dm'; readonly messageId: number }
) & {
  readonly reason: ReportReason;
  readonly note?: string;
};

export const reportEndpoints = {
  report: post('/api/reports', (report: Report) => ({ body: report })),
};
