// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { tellNews, useNews } from '#core/notifications/news.ts';
import { openDraft } from './drafts.ts';
import { writeDraft } from './field.ts';
import { showDraft, tellUnsent } from './tellUnsent.ts';

// Leaves an unsent text in three direct conversations, none of which has its field on screen, and
// checks where the current news leads. `target` reads the store anew at each call. The last
// `tellUnsent` call determines the first target, noor.
test('what was not sent in several conversations is told of one after the other', () => {
  for (const id of ['maya', 'kofi', 'noor']) {
    openDraft({ kind: 'direct', id });
    writeDraft(id, 'At seven?');
    tellUnsent(id);
  }
  const target = () => useNews.getState().news?.target;
  expect(target()).toEqual({ type: 'dm', conversationId: 'noor' });
  // As its button does.
  tellNews(null);
  showDraft('noor')();
  expect(target()).toEqual({ type: 'dm', conversationId: 'maya' });
  // Sent meanwhile, from another window.
  writeDraft('kofi', '');
  showDraft('maya')();
  expect(target()).toBeUndefined();
});
