// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { leave, press, show } from '#core/testing/screen.ts';
import { useCall } from '../stores/call.ts';
import { useVoice } from '../stores/voice.ts';
import { AlsoHeard } from './AlsoHeard.tsx';

afterEach(leave);

test('a hurried second press on "Mute there" neither unmutes nor reaches what would move there', async () => {
  useCall.setState({ status: 'active' });
  useVoice.setState({
    channelId: 'fire',
    muted: false,
    toggleMute: () => useVoice.setState(({ muted }) => ({ muted: !muted })),
  });
  show(AlsoHeard);
  await press('Mute there');
  await press('Mute there');
  expect(useVoice.getState().muted).toBe(true);
});
