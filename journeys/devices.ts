import type { Page } from 'playwright-core';

/** Set by `watchDevices`: the tracks that the page has opened, and the elements that it has played. */

declare const opened: MediaStreamTrack[];
declare const playing: Set<HTMLMediaElement>;

/** Starts to log every device that the page opens and everything that it plays. */
export async function watchDevices(page: Page): Promise<void> {
  await page.evaluate(() => {
    const devices: MediaStreamTrack[] = [];
    for (const method of ['getUserMedia', 'getDisplayMedia'] as const) {
      const open = navigator.mediaDevices[method].bind(navigator.mediaDevices);
      navigator.mediaDevices[method] = async constraints => {
        const stream = await open(constraints);
        devices.push(...stream.getTracks());
        return stream;
      };
    }
    const speakers = new Set<HTMLMediaElement>();
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      speakers.add(this);
      return play.call(this);
    };
    Object.assign(window, { opened: devices, playing: speakers });
  });
}

/** Returns the kinds of the tracks that are still live, such as "audio" and "video". */
export const getLiveDevices = (page: Page): Promise<string[]> =>
  page.evaluate(() =>
    opened
      .filter(({ readyState }) => readyState === 'live')
      .map(({ kind }) => kind)
      .sort(),
  );

/** Counts the voices that come out of the speakers, by their sound. The fake microphones beep every second. */
export const countVoices = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const context = new AudioContext();
    const voices = [...playing].flatMap(({ srcObject, paused, muted, volume }) => {
      if (!(srcObject instanceof MediaStream) || paused || muted || volume === 0) return [];
      if (srcObject.getAudioTracks().length === 0) return [];
      const meter = context.createAnalyser();
      context.createMediaStreamSource(srcObject).connect(meter);
      return [{ meter, loudest: 0 }];
    });
    const samples = new Float32Array(2048);
    for (let attempt = 0; attempt < 50; attempt += 1) {
      await new Promise(resolve => setTimeout(resolve, 40));
      for (const voice of voices) {
        voice.meter.getFloatTimeDomainData(samples);
        voice.loudest = Math.max(voice.loudest, ...samples);
      }
    }
    await context.close();
    return voices.filter(({ loudest }) => loudest > 0.01).length;
  });

export async function joinFireplace(page: Page): Promise<void> {
  await watchDevices(page);
  await page
    .getByRole('button', { name: /^Fireplace/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor();
}
