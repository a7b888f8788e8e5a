/*
 * Fills the list of suggestions with demo ideas. `addIdeas` turns user names into account ids,
 * file names into addresses and ages into dates, so the accounts have to exist first. Ages count
 * from the moment of the call, so the ideas never look older than intended.
 */
import { randomUUID } from 'node:crypto';
import type { SuggestionStatus } from '#contract/installation/suggestions.ts';
import type { Database } from '../database.ts';
import { getAccountByName } from '../people/directory.ts';

const DAY_MS = 24 * 3_600_000;

/**
 * An idea as it is written by hand below; `addIdeas` supplies whatever is left out.
 */
type DemoIdea = {
  readonly title: string;
  readonly body: string;
  readonly by: string;
  readonly daysAgo: number;
  /**
   * User names. Authors aren't added automatically, so each idea lists its own author here too.
   */
  readonly votes: readonly string[];
  /**
   * Without it, the status is 0.
   */
  readonly status?: SuggestionStatus;
  /**
   * Stored as `statusNote`, or as null if there is none.
   */
  readonly note?: string;
  /**
   * File names, which `pictureUrl` turns into addresses.
   */
  readonly pictures?: readonly string[];
};

/**
 * Grouped by status and not sorted by age. Ideas are stored in this order.
 */
const IDEAS: readonly DemoIdea[] = [
  {
    title: 'A kettle in every den',
    body: 'It should whistle for everyone in the room.',
    by: 'jonas',
    daysAgo: 3,
    votes: ['jonas', 'priya', 'ines', 'sam'],
  },
  {
    title: 'Let polls have pictures',
    body: '“The one with the lighthouse” helps nobody who has not seen it.',
    by: 'theo',
    daysAgo: 14,
    votes: ['theo', 'sam'],
    pictures: ['event-harbor.webp'],
  },
  {
    title: 'Name the soup in the soup channel',
    body: '',
    by: 'sam',
    daysAgo: 2,
    votes: ['sam', 'kofi'],
  },
  {
    title: 'Dim the lamps from the sofa',
    body: 'When a film starts somebody has to get up, and it is always me. Let whoever sits down turn the room lamps lower, for everybody who is in the room.',
    by: 'noor',
    daysAgo: 18,
    votes: ['noor', 'maya', 'ada', 'kofi', 'luca', 'sam'],
    status: 1,
    note: 'Yes. The dimmer goes on the armrest, where the remote used to be.',
    pictures: ['idea-lit.webp', 'idea-dim.webp'],
  },
  {
    title: 'Let two people hold one ladder',
    body: '',
    by: 'theo',
    daysAgo: 11,
    votes: ['theo', 'ines'],
    status: 1,
  },
  {
    title: 'Rain on the windows',
    body: 'Only when it really rains where the owner lives.',
    by: 'noor',
    daysAgo: 29,
    votes: ['noor', 'maya', 'ada', 'kofi', 'luca'],
    status: 2,
    note: 'Lovely. First we need windows that open.',
  },
  {
    title: 'A lamp that stays on when you leave',
    body: '',
    by: 'maya',
    daysAgo: 82,
    votes: ['maya', 'sam', 'jonas', 'priya', 'ines', 'kofi'],
    status: 3,
    note: 'It is in My Room, beside the door.',
    pictures: ['lamp.webp'],
  },
  {
    title: 'Voice messages with a play bar',
    body: 'So you can go back to the good part.',
    by: 'jonas',
    daysAgo: 93,
    votes: ['jonas', 'sam', 'ada'],
    status: 3,
  },
  { title: 'Bigger emoji on their own line', body: '', by: 'ines', daysAgo: 107, votes: ['ines'], status: 3 },
  {
    title: 'Dim the lamp from the chat',
    body: 'A slash and the word dusk.',
    by: 'ada',
    daysAgo: 120,
    votes: ['ada', 'maya', 'ines'],
    status: 3,
  },
  {
    title: 'Gerald as a moderator',
    body: 'He listens to everybody and has never raised his voice.',
    by: 'jonas',
    daysAgo: 61,
    votes: ['jonas'],
    status: 4,
    note: 'Gerald is a plant.',
  },
];

export function addIdeas(database: Database, pictureUrl: (file: string) => string) {
  // After the named fields are taken out, `given` holds just the title and body. A field added to
  // `DemoIdea` ends up in the stored suggestion unless it is taken out here as well.
  for (const { by, daysAgo, votes, note, status = 0, pictures = [], ...given } of IDEAS) {
    // Ids are new on each call, so a second call on the same database would add every idea again
    // instead of replacing it.
    const id = randomUUID();
    // Used for both dates, so an idea with a status and a note still shows the day it was written
    // as its last update. With `daysAgo` 3, that is exactly 72 hours before the call.
    const at = new Date(Date.now() - daysAgo * DAY_MS).toISOString();
    database.suggestions.set(id, {
      ...given,
      id,
      images: pictures.map(pictureUrl),
      status,
      statusNote: note ?? null,
      authorId: getAccountByName(database, by).id,
      createdAt: at,
      updatedAt: at,
      voters: new Set(votes.map(userName => getAccountByName(database, userName).id)),
    });
  }
}
