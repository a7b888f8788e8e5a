import type { SuggestionStatus } from '#contract/installation/suggestions.ts';
import { ignoreFailure } from '../async.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { type Idea, ideas, useSuggestions } from './suggestions.ts';

const findIdea = (id: string) => ideas.now()?.items.find(item => item.id === id);

const show = (id: string, change: Partial<Idea>) =>
  ideas.change(({ items, ...others }) => ({
    ...others,
    items: items.map(item => (item.id === id ? { ...item, ...change } : item)),
  }));

/** An optimistic update: shows a change immediately, and reverts it if the request fails. */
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
    throw error;
  }
}

/** The functions below reject on failure, except `vote`, which only shows the error. */
export async function createIdea(title: string, body: string, images: readonly string[]): Promise<void> {
  await api.createSuggestion(title, body, images);
  await ideas.reload();
}

export async function vote(id: string): Promise<void> {
  const item = findIdea(id);
  if (!item) return;
  const voting = showEarly(
    item,
    { voted: !item.voted, votes: item.votes + (item.voted ? -1 : 1) },
    {
      request: () => api.voteSuggestion(id),
      errorText: 'Could not save your vote. Please try again.',
    },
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
      request: () => api.setSuggestionStatus(id, status, item.statusNote ?? ''),
      errorText: 'Could not move the idea. Please try again.',
    },
  );
  await ideas.reload();
}

/** Saves the status of an idea, and a moderator's note for everyone. */
export async function setRoadmap(id: string, status: SuggestionStatus, note: string): Promise<void> {
  await api.setSuggestionStatus(id, status, note.trim());
  await ideas.reload();
}

export async function deleteIdea(id: string): Promise<void> {
  await api.deleteSuggestion(id);
  await ideas.reload();
}

/** Deletes the ideas one after the other. Stops at the first failure. */
export async function deleteIdeas(ids: readonly string[]): Promise<void> {
  try {
    for (const id of ids) await api.deleteSuggestion(id);
  } finally {
    await ideas.reload();
  }
}
