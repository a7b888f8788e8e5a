import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { Report } from '#contract/installation/reports.ts';
import type { Suggestion } from '#contract/installation/suggestions.ts';

export type StoredSuggestion = Omit<Suggestion, 'votes' | 'voted' | 'authorName'> & {
  readonly voters: Set<string>;
};

export type StoredReport = {
  readonly id: number;
  readonly report: Report;
  readonly reporterId: string;
  /** Id of the reported person. */
  readonly targetId: string;
  readonly createdAt: string;
  /** Location of the reported content: 'Profile', or the channel and its server, for example. */
  readonly where: string;
  /** Content of the message when it was reported. */
  readonly copy: { readonly content: string; readonly attachment: OutgoingAttachment | null } | null;
  closed: {
    readonly outcome: 'resolved' | 'dismissed';
    readonly byId: string;
    readonly at: string;
    readonly note: string | null;
  } | null;
};
