// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { leave, onScreen, press, see, show } from '#core/testing/screen.ts';
import { fakeSession } from '../testing/fakeSession.ts';
import { LoungeTvControls } from './LoungeTvControls.tsx';

afterEach(leave);

test('a failure is told even when another video plays by then, and goes with that one', async () => {
  let load: (videoId: string) => void = () => undefined;
  const { session } = fakeSession({
    controlVideo: vi.fn(async () => {
      load('PorchEnds01');
      throw new Error('Slow down.');
    }),
  });
  show(() => {
    const [videoId, setVideoId] = useState('qLr0Porch42');
    load = setVideoId;
    return (
      <LoungeTvControls
        video={{ videoId, playing: true, position: 0, updatedAt: '', revision: 1, receivedAt: 0 }}
        queue={[]}
        userId="me"
        session={session}
        onElement={() => undefined}
        focused={false}
        onFocus={() => undefined}
        watching
        onWatch={() => undefined}
        deafened={false}
        tvGain={1}
      />
    );
  });
  await press('Pause for everyone');
  await see('Slow down.');
  load('PorchFails1');
  await vi.waitFor(() => expect(onScreen()).not.toContain('Slow down.'));
});
