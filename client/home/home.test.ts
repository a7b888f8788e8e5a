/*
 * Tests the small helpers behind the home page and the profile texts: greetings, mascot reactions,
 * banners, activities and moods. Most cases compare plain return values; the mascot test needs
 * fake timers, because its throttle depends on the time between calls.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getMoodDisplay } from '#core/people/moodDisplay.ts';
import { nowLineText } from '#core/people/nowText.ts';
import { bannerBackground, pickProfileExtras } from '#core/people/profileExtras.ts';
import { greetingFor, timeOfDay } from './greetings.ts';
import { mascotReact, setMascotReaction } from './mascot.ts';

// Runs after a failed test too, so fake timers can't leak into the next one.
afterEach(() => {
  vi.useRealTimers();
});

test('the greeting and the sky match the time of day', () => {
  // Each pair of hours lies on both sides of a limit: 5, 8, 12, 17, 20 and 22. Greeting and sky
  // change at different hours, so 20 is still 'Good evening' but already has a night sky.
  const hours = [4, 5, 7, 8, 11, 12, 16, 17, 19, 20, 21, 22];
  expect(hours.map(hour => `${greetingFor(hour)}, ${timeOfDay(hour)}`)).toEqual([
    'Good night, night',
    'Good morning, dawn',
    'Good morning, dawn',
    'Good morning, day',
    'Good morning, day',
    'Good afternoon, day',
    'Good afternoon, day',
    'Good evening, dusk',
    'Good evening, dusk',
    'Good evening, night',
    'Good evening, night',
    'Good night, night',
  ]);
});

test('the mascot reacts to every piece of news, but throttles its reactions to the pointer', () => {
  vi.useFakeTimers();
  const reaction = vi.fn();
  setMascotReaction(reaction);
  mascotReact('wave');
  vi.advanceTimersByTime(600);
  // Dropped, as it comes 600 ms after the wave. The jump at 700 ms gets through.
  mascotReact('spin');
  vi.advanceTimersByTime(100);
  mascotReact('jump');
  // Follows the jump without any pause, but is passed on because it has a text.
  mascotReact('wave', '👋 Mira is online');
  setMascotReaction(null);
  mascotReact('wave', 'nobody listens');
  expect(reaction.mock.calls).toEqual([
    ['wave', undefined],
    ['jump', undefined],
    ['wave', '👋 Mira is online'],
  ]);
});

test('a banner shows the picture, or else the preset, or else the colours', () => {
  const person = { bannerUrl: null, bannerColor: null, accentColor: '' };
  // The quote in the address must come out escaped, or it would end the CSS string early.
  expect(bannerBackground({ ...person, bannerUrl: 'https://x.test/a")b.png' }, 'ember')).toBe(
    'url("https://x.test/a\\")b.png") center / cover no-repeat',
  );
  expect(bannerBackground({ ...person, bannerColor: '#123456' }, 'ember')).toContain(
    'linear-gradient(135deg, #3a1d14 0%',
  );
  // An unknown preset is skipped, and the person's own colour is used.
  expect(bannerBackground({ ...person, bannerColor: '#123456' }, 'gone')).toBe('#123456');
  expect(bannerBackground(person, null)).toBe('var(--accent)');
});

test('describes what someone is doing, and the profile editor starts with "reading"', () => {
  expect(nowLineText('listening', 'Lo-fi')).toBe('🎧 Listening to Lo-fi');
  expect(nowLineText(null, 'Emma')).toBe('📖 Reading Emma');
  // Without a text there is nothing to show, even if the type is known.
  expect(nowLineText('playing', '')).toBeNull();
  const nothing = {
    bannerPreset: null,
    themeSongUrl: null,
    themeSongTitle: null,
    nowType: null,
    nowText: null,
    mood: null,
  };
  expect(pickProfileExtras(nothing)).toMatchObject({ nowType: 'reading', nowText: '', mood: null });
});

test('accepts a known name or an emoji as a mood, and ignores any other text', () => {
  expect(['sleepy', '🦊', 'furious', '', null].map(mood => getMoodDisplay(mood)?.label)).toEqual([
    'Sleepy',
    'fox',
    undefined,
    undefined,
    undefined,
  ]);
});
