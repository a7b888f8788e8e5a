import type { Suggestion, SuggestionStatus } from '#contract/installation/suggestions.ts';
import { ignoreFailure } from '../async.ts';
import { getChangedFields } from '../records/changedFields.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { createRecordSaver } from '../requests/recordSaver.ts';
import { type Idea, ideas, useSuggestions } from './suggestions.ts';

/** The status of an idea, and a moderator's comment for everyone. */
export type Roadmap = { readonly status: SuggestionStatus; readonly note: string };

export const getRoadmap = ({ status, statusNote }: Suggestion): Roadmap => ({
  status,
  note: statusNote ?? '',
});

const saveRoadmap = createRecordSaver(
  async (ideaId: string) => {
    const idea = (await api.suggestions()).items.find(({ id }) => id === ideaId);
    if (!idea) throw new Error('That idea was removed.');
    return getRoadmap(idea);
  },
  ({ status, note }, ideaId) => api.setSuggestionStatus(ideaId, status, note),
);

const findIdea = (id: string) => ideas.now()?.items.find(item => item.id === id);

const show = (id: string, change: Partial<Idea>) =>
  ideas.change(({ items, ...others }) => ({
    ...others,
    items: items.map(item => (item.id === id ? { ...item, ...change } : item)),
  }));

/**
 * An optimistic update: shows a change immediately, and reverts it if the request fails, unless only the response was lost.
 */
async function showEarly(
  before: Idea,
  change: Partial<Idea>,
  { request, errorText }: { request(): Promise<void>; errorText: string },
): Promise<void> {
  void show(before.id, change);
  useSuggestions.setState({ changeError: null });
  try {
    await request();
  } catch (error) {
    void show(before.id, before);
    useSuggestions.setState({ changeError: { id: before.id, text: getFailureText(error, errorText) } });
    await ideas.reload();
    const isMade = Object.keys(getChangedFields(change, findIdea(before.id) ?? {})).length === 0;
    if (!isMade) throw error;
    useSuggestions.setState({ changeError: null });
  }
}

/** The functions below reject on failure, except `vote`, which only shows the error. */
export async function createIdea(title: string, body: string, images: readonly string[]): Promise<void> {
  await api.createSuggestion(title, body, images);
  await ideas.reload();
}

/** The same request adds and removes a vote, so it is only sent if the vote has to change. */
async function setVote(id: string, isWanted: boolean): Promise<void> {
  const { items } = await api.suggestions();
  if (items.some(item => item.id === id && item.voted !== isWanted)) await api.voteSuggestion(id);
}

export async function vote(id: string): Promise<void> {
  const item = findIdea(id);
  if (!item) return;
  const voted = !item.voted;
  void show(id, { votes: item.votes + (voted ? 1 : -1) });
  const voting = showEarly(
    item,
    { voted },
    { request: () => setVote(id, voted), errorText: 'Could not save your vote. Please try again.' },
  );
  await ignoreFailure(voting, 'the board shows the error');
}

/** Shows the idea in its new column immediately. */
export async function moveIdea(id: string, status: SuggestionStatus): Promise<void> {
  const item = findIdea(id);
  if (!item || item.status === status) return;
  await showEarly(
    item,
    { status },
    {
      request: () => saveRoadmap(() => ({ status }), id),
      errorText: 'Could not move the idea. Please try again.',
    },
  );
  await ideas.reload();
}

/** Saves the changed status or comment of an idea. */
export async function setRoadmap(id: string, changes: Partial<Roadmap>): Promise<void> {
  await saveRoadmap(() => changes, id);
  await ideas.reload();
}

export async function deleteIdea(id: string): Promise<void> {
  await api.deleteSuggestion(id);
  await ideas.reload();
}

/** Deletes the ideas that are still in this column, one after the other. Stops at the first failure. */
export async function deleteIdeas(ids: readonly string[], status: SuggestionStatus): Promise<void> {
  try {
    for (const id of ids) {
      // Someone may have moved an idea to another column in the meantime.
      const { items } = await api.suggestions();
      if (items.some(item => item.id === id && item.status === status)) await api.deleteSuggestion(id);
    }
  } finally {
    await ideas.reload();
  }
}
