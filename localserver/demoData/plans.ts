import { randomUUID } from 'node:crypto';
import type { SuggestionStatus } from '#contract/installation/suggestions.ts';
import type { LinkPreview } from '#contract/talk/media.ts';
import type { Database } from '../database.ts';
import { accountNamed } from '../people/directory.ts';
import { planEvents } from './events.ts';
import { serverNamed } from './servers.ts';

const DAY_MS = 24 * 3_600_000;
const IDEAS: readonly {
  readonly title: string;
  readonly body: string;
  readonly by: string;
  readonly daysAgo: number;
  readonly votes: readonly string[];
  readonly status?: SuggestionStatus;
  readonly note?: string;
}[] = [
  {
    title: 'A kettle in every den',
    body: 'It should whistle for everyone in the room.',
    by: 'jonas',
    daysAgo: 3,
    votes: ['jonas', 'priya', 'ines', 'sam'],
  },
  {
    title: 'Rain on the windows',
    body: 'Only when it really rains where the owner lives.',
    by: 'noor',
    daysAgo: 9,
    votes: ['noor', 'maya', 'ada', 'kofi', 'luca'],
    status: 1,
    note: 'Lovely. First we need windows that open.',
  },
  {
    title: 'Let polls have pictures',
    body: '“The one with the lighthouse” helps nobody who has not seen it.',
    by: 'theo',
    daysAgo: 14,
    votes: ['theo', 'sam'],
  },
  {
    title: 'Dim the lamp from the chat',
    body: 'A slash and the word dusk.',
    by: 'ada',
    daysAgo: 20,
    votes: ['ada', 'maya', 'ines'],
    status: 3,
    note: 'It is in My Room, beside the door.',
  },
];

function collectIdeas(database: Database) {
  for (const { by, daysAgo, votes, note, status = 0, ...given } of IDEAS) {
    const id = randomUUID();
    const at = new Date(Date.now() - daysAgo * DAY_MS).toISOString();
    database.suggestions.set(id, {
      ...given,
      id,
      images: [],
      status,
      statusNote: note ?? null,
      authorId: accountNamed(database, by).id,
      createdAt: at,
      updatedAt: at,
      voters: new Set(votes.map(userName => accountNamed(database, userName).id)),
    });
  }
}

/** What the players of `web/tvPlayer.js` show without YouTube. */
const VIDEOS = {
  qLr0Porch42: { title: 'How to hang a shelf that is only slightly crooked', picture: 'lamp.webp' },
  PorchEnds01: { title: 'The Small Hours, a very short trailer', picture: 'event-film.webp' },
  PorchFails1: { title: 'A film that nobody may see', picture: 'album-night.webp' },
  PorchBlocks: { title: 'Two hours of rain on a tin roof', picture: 'lake.webp' },
};

/** The pages whose links the household sends each other. */
function bookmark({ linkPreviews }: Database, pictureUrl: (file: string) => string) {
  const videos = Object.entries(VIDEOS).map(([id, { title, picture }]) => ({
    url: `https://www.youtube.com/watch?v=${id}`,
    siteName: 'YouTube',
    title,
    image: pictureUrl(picture),
  }));
  const pages: readonly LinkPreview[] = [
    {
      url: 'https://slow-sunday-kitchen.example/smoky-tomato-soup',
      siteName: 'Slow Sunday Kitchen',
      title: 'Smoky tomato soup for eight',
      description: 'One pot, forty minutes, better on the second bowl.',
      image: pictureUrl('soup.webp'),
    },
    {
      url: 'https://the-ferry.example/winter',
      siteName: 'The Ferry',
      title: 'Winter timetable',
      description: 'The last boat leaves at ten past nine, and it does not wait.',
    },
    {
      url: 'https://www.youtube.com/watch?v=qLr0Porch42&t=1m30s',
      siteName: 'YouTube',
      title: 'How to hang a shelf that is only slightly crooked',
      authorName: 'Two Left Thumbs',
      kind: 'video',
    },
  ];
  for (const page of [...pages, ...videos]) linkPreviews.set(page.url ?? '', page);
}

const STICKERS = {
  'melon-hat': 'sam',
  'good-evening': 'ada',
  gerald: 'jonas',
  'cork-knight': 'sam',
  'the-lamp': 'maya',
  'both-soup': 'kofi',
  'second-anchor': 'ada',
  'blanket-now': 'noor',
  'one-round': 'sam',
};

function cutStickers(database: Database, pictureUrl: (file: string) => string) {
  const { stickers } = serverNamed(database, 'The Back Porch');
  for (const [name, by] of Object.entries(STICKERS)) {
    const id = randomUUID();
    const url = pictureUrl(`sticker-${name}.webp`);
    stickers.set(id, { id, name, url, type: 'image/webp', createdById: accountNamed(database, by).id });
  }
}

/** What the household plans and wishes for. */
export function plan(database: Database, pictureUrl: (file: string) => string) {
  planEvents(database, pictureUrl);
  collectIdeas(database);
  bookmark(database, pictureUrl);
  cutStickers(database, pictureUrl);
}
