import { del, get, post, put } from '../endpoint.ts';

/** 0 suggested, 1 planned, 2 in progress, 3 done, 4 declined. */
export type SuggestionStatus = 0 | 1 | 2 | 3 | 4;

export type Suggestion = {
  readonly id: string;
  readonly title: string;
  readonly body: string;
  /** Paths on the server. Missing counts as none. */
  readonly images?: readonly string[] | null;
  readonly status: SuggestionStatus;
  /** A moderator's note, which everyone can see. */
  readonly statusNote: string | null;
  readonly votes: number;
  /** True if the signed-in user voted for the idea. */
  readonly voted: boolean;
  readonly authorId: string;
  readonly authorName: string;
  readonly createdAt: string;
  readonly updatedAt: string;
};

export type SuggestionList = { readonly items: readonly Suggestion[]; readonly canModerate: boolean };

const suggestionPath = (suggestionId: string) => ({ path: { suggestionId } });

export const suggestionEndpoints = {
  suggestions: get('/api/suggestions').answers<SuggestionList>({
    items: [{ id: 'id', title: 'text', body: 'text or empty', authorName: 'name', createdAt: 'time' }],
  }),
  createSuggestion: post(
    '/api/suggestions',
    (title: string, body: string, images: readonly string[] = []) => ({
      body: { title, body, images },
    }),
  ),
  /** Adds or removes the user's vote. */
  voteSuggestion: post('/api/suggestions/{suggestionId}/vote', suggestionPath),
  setSuggestionStatus: put(
    '/api/suggestions/{suggestionId}/status',
    (suggestionId: string, status: SuggestionStatus, note: string) => ({
      path: { suggestionId },
      body: { status, note },
    }),
  ),
  deleteSuggestion: del('/api/suggestions/{suggestionId}', suggestionPath),
};

export type SuggestionHubEvents = {
  SuggestionsChanged: [];
  SuggestionAdded: [
    added: { readonly authorId: string; readonly authorName: string; readonly title: string },
  ];
  /** The next two events are only sent to the idea's author and voters. */
  SuggestionStatusChanged: [
    change: { readonly status: SuggestionStatus; readonly title: string; readonly note: string | null },
  ];
  SuggestionDeleted: [deleted: { readonly title: string }];
};
