// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { failCalls } from '#core/testing/hubEvents.ts';
import { closePage } from '#core/testing/page.ts';
import { runRandomWalk, SEEDS } from '#core/testing/randomWalk.ts';
import { permissionMask } from '#rules/permissions.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { type GuestPage, openGuestPage } from '../testing/guestPage.ts';

/** Maya's page, which has a bad connection, and Theo. She shows her camera and screen in his voice channel. */
let server: LocalServer;
let connection: FaultyConnection;
let { theo, maya, porch, fire, asked, voice } = {} as GuestPage;
let stop: () => void;

beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  ({ theo, maya, porch, fire, asked, voice } = await openGuestPage(server, connection));
  (await import('#core/servers/serverLists.ts')).useServerLists.getState().start();
  stop = (await import('../stores/startVoice.ts')).startVoice();
});
// Maya leaves while her store still listens to the hub and the server still answers. Closing the
// server or the connection first would leave that call without an answer.
afterEach(async () => {
  await voice.getState().leave();
  stop();
  await closePage(server);
  await connection.close();
});

/** Records what Theo sees of Maya in the channel, and whether everyone sees that she is sharing her screen. */
function followAsTheo() {
  // `forget` leaves `isLive` alone, because that comes from `ScreenShareChanged`, which Theo
  // follows separately from the streams he gets in the channel.
  const seen = { camera: false, screen: false, isLive: false };
  const forget = () => Object.assign(seen, { camera: false, screen: false });
  theo.hub.on('VideoKindsChanged', ({ userId, cameraStreamId, screenStreamId }) => {
    if (userId === maya)
      Object.assign(seen, { camera: cameraStreamId !== null, screen: screenStreamId !== null });
  });
  theo.hub.on('VoicePeerLeft', ({ userId, dropped }) => {
    // A dropped peer may return with the same streams, so only a final departure clears what Theo
    // has seen.
    if (userId === maya && !dropped) forget();
  });
  theo.hub.on('ScreenShareChanged', ({ userIds }) => {
    seen.isLive = userIds.includes(maya);
  });
  return { seen, forget };
}

test.each(SEEDS)(
  'whatever happens, others see the camera and screen that the buttons show, and nothing else is captured (%i)',
  async seed => {
    // The negated seed gives the delays their own repeatable sequence, apart from the seed that
    // the walk gets.
    const late = seededRandom(-seed);
    connection.delayBy(() => late() * 30);
    const { mediaDevices } = navigator;
    for (const way of ['getUserMedia', 'getDisplayMedia'] as const) {
      const ask = mediaDevices[way];
      mediaDevices[way] = options => {
        const opened = ask(options);
        // The prompt stays open for up to 60 ms, so a step can cancel the camera or leave the
        // channel before the capture arrives. Such a late track must be stopped, not shown.
        setTimeout(() => asked.at(-1)?.allow(), late() * 60);
        // The timer allows whichever request is the newest when it fires. Older requests are
        // allowed here, because otherwise one that was overtaken could wait forever and keep its
        // button blocked.
        for (const { allow } of asked.slice(0, -1)) allow();
        return opened;
      };
    }
    const { seen, forget } = followAsTheo();
    const [member] = (await theo.request('GET', `/api/servers/${porch}/roles`)).body;
    // Returns a step to run later. The given mask replaces all the role's permissions, and
    // `member` keeps the original mask for giving them back.
    const grant = (permissions: number) => () =>
      theo.request('PATCH', `/api/servers/${porch}/roles/${member.id}`, { permissions });
    const join = () => voice.getState().join({ channelId: fire, serverId: porch });
    const { getHub, startHub } = await import('#core/hub/chatHub.ts');
    let isFailing = false;
    // Joining still works during such a failure. If the server refuses `VideoKinds` or
    // `ScreenShare` while the hub is connected and Maya has joined, her page must turn off
    // whatever it is showing.
    failCalls(getHub(), method => isFailing && ['VideoKinds', 'ScreenShare', 'LeaveVoice'].includes(method));
    const mend = () => {
      isFailing = false;
      connection.mend();
      // Sent after the connection is mended, so that anything that reacts to it finds a working
      // network.
      window.dispatchEvent(new Event('online'));
    };
    await Promise.all([theo.hub.invoke('JoinVoice', fire), join()]);

    await runRandomWalk({
      seed,
      rests: 2,
      stepsToRest: 12,
      steps: {
        'the camera key': () => voice.getState().toggleCamera(),
        // The button and the key differ while the camera is still opening: the button keeps
        // `cameraOpening` true, but the key flips it to false, and the track is then stopped on
        // arrival.
        camera: () => voice.getState().toggleCamera('button'),
        screen: () => voice.getState().toggleScreen(),
        'screen again': () => voice.getState().toggleScreen(),
        join,
        'Maya rejoins': async () => {
          await voice.getState().leave();
          await join();
        },
        'she loses the permission to show video': grant(
          permissionMask([Permission.ViewChannels, Permission.Connect]),
        ),
        'she gets the permission back': grant(member.permissions),
        'Theo rejoins': async () => {
          await theo.hub.invoke('LeaveVoice', fire);
          // What Theo saw belongs to the stay he has just ended. Clearing it after he joins again
          // could erase a new announcement.
          forget();
          await theo.hub.invoke('JoinVoice', fire);
        },
        'the connection drops': connection.cut,
        'the connection stalls': connection.hang,
        'answers are lost': connection.loseAnswers,
        'the server fails': () => {
          // Stays on through the following steps until `mend` runs.
          isFailing = true;
        },
        'everything works again': mend,
      },
      mend,
      async check() {
        await startHub();
        // Theo's view lags behind Maya's buttons because messages are delayed, so both checks are
        // repeated until they hold together.
        await vi.waitFor(
          () => {
            const { connecting, cameraOn, screenOn } = voice.getState();
            // With the camera on and the screen off, Theo must have `camera` true, and `screen`
            // and `isLive` false. The last two come from separate events, so this checks both
            // announcements of a screen.
            expect({ connecting, ...seen }).toEqual({
              connecting: false,
              camera: cameraOn,
              screen: screenOn,
              isLive: screenOn,
            });
            const live = asked.filter(({ track }) => track.kind === 'video' && track.readyState === 'live');
            // With only the camera on, this is 1 + 0, so exactly one live video track. A second
            // would be a capture that no button shows.
            expect(live).toHaveLength(Number(cameraOn) + Number(screenOn));
          },
          { interval: 100 },
        );
      },
    });
  },
  60_000,
);
