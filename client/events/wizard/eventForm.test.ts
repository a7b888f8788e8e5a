/*
 * Checks how events turn into form values and back into input for saving, and what each step of
 * the wizard reports as a problem. The main concern is the start: the form holds a date and a time
 * without seconds, yet an unchanged event has to keep its exact moment. The clock is frozen, since
 * default and past starts depend on it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import type { ServerEvent } from '#contract/places/events.ts';
import { type EventForm, findProblem, getTimeChoices, toEventForm, toEventInput } from './eventForm.ts';

const CHANNELS = [
  { id: 'fireplace', name: 'Fireplace' },
  { id: 'lounge', name: 'Night Lounge' },
];

const ADA = { id: 'ada', displayName: 'Ada' } as PublicUser;

/**
 * The start is off the half hour and has seconds, which the form's fields cannot hold. The channel
 * is the second in the list, so falling back to the first would be noticed.
 */
const event = (given: Partial<ServerEvent>): ServerEvent => ({
  id: 'soup',
  serverId: 'porch',
  name: 'Soup',
  description: null,
  locationType: 'Voice',
  channelId: 'lounge',
  channelName: 'Night Lounge',
  externalLocation: null,
  startTime: new Date(2026, 2, 12, 10, 15, 30).toISOString(),
  frequency: 'Weekly',
  coverImageUrl: '/api/uploads/soup.png',
  status: 'Scheduled',
  createdAt: '2026-03-01T12:00:00Z',
  creator: ADA,
  interestedCount: 0,
  isInterested: false,
  interested: [],
  ...given,
});

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 9, 10) });
});
afterEach(() => {
  vi.useRealTimers();
  // Restores the time zone that one of the tests replaces.
  vi.unstubAllEnvs();
});

test('saving an event without changes keeps its exact start, even if that is not on a half hour', () => {
  const existing = event({});
  const form = toEventForm(existing);
  expect(getTimeChoices(form.time).map(({ value }) => value)).toEqual(
    expect.arrayContaining(['10:00', '10:15', '10:30']),
  );
  const {
    name,
    description,
    locationType,
    channelId,
    externalLocation,
    startTime,
    frequency,
    coverImageUrl,
  } = existing;
  expect(toEventInput({ form, channels: CHANNELS })).toEqual({
    name,
    description,
    locationType,
    channelId,
    externalLocation,
    startTime,
    frequency,
    coverImageUrl,
  });
});

test('saving does not move an event in the hour that occurs twice when summer time ends', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  // Clocks in Berlin go back at 01:00 UTC that day, so 02:30 occurs at 00:30 and at 01:30 UTC.
  // This is the second one.
  const existing = event({ startTime: '2026-10-25T01:30:00.000Z' });
  const form = toEventForm(existing);
  expect([form.date, form.time]).toEqual(['2026-10-25', '02:30']);
  const later = toEventInput({ form, channels: CHANNELS });
  // The field values alone fit both moments, so the original start has to decide.
  expect(later?.startTime).toBe(existing.startTime);
  // With another date the start is computed from the fields: 02:30 in winter time is 01:30 UTC.
  const moved = toEventInput({ form: { ...form, date: '2026-10-26' }, channels: CHANNELS });
  expect(moved?.startTime).toBe('2026-10-26T01:30:00.000Z');
});

/**
 * A valid new event unless a case overrides something. Its default time is 10:30, as 09:10 plus an
 * hour is rounded up to the half hour.
 */
const fresh = (given: Partial<EventForm>) => ({
  ...toEventForm(undefined),
  name: 'Tea',
  date: '2026-03-10',
  ...given,
});

// Each case gives a name, the step to check, the form and the expected text, or null for no
// problem. A start at 08:00 passes step 1 and fails at the review, while 09:10 equals the frozen
// time and passes.
test.each([
  ['the first channel is selected', 0, fresh({}), null],
  [
    'its channel was deleted',
    0,
    toEventForm(event({ channelId: 'gone' })),
    'Select a voice channel for this event.',
  ],
  [
    'no place',
    0,
    fresh({ locationType: 'External', externalLocation: '  ' }),
    'Enter a location, link or something.',
  ],
  ['no topic', 1, fresh({ name: ' ' }), "What's your event?"],
  ['no date', 1, fresh({ date: '' }), 'A start date and time is required.'],
  ['a past start, before the review', 1, fresh({ time: '08:00' }), null],
  ['a past start', 2, fresh({ time: '08:00' }), 'Cannot schedule event in the past.'],
  ['a start in this minute', 2, fresh({ time: '09:10' }), null],
])('checks a step of the form: %s', (_, step, form, problem) => {
  expect(findProblem(step, { form, channels: CHANNELS })?.text ?? null).toBe(problem);
});

test('leaves out blank texts, and the channel of an event that is not in a voice channel', () => {
  const form = fresh({
    name: ' Tea ',
    description: ' \n ',
    locationType: 'External',
    externalLocation: ' The kitchen ',
  });
  // Texts are trimmed, and a description of only white space becomes null.
  expect(toEventInput({ form, channels: CHANNELS })).toMatchObject({
    name: 'Tea',
    description: null,
    channelId: null,
    externalLocation: 'The kitchen',
    startTime: new Date(2026, 2, 10, 10, 30).toISOString(),
  });
});
