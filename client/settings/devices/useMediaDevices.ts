import { useCallback, useEffect, useState } from 'react';

/** Returns the audio and video devices found last, and a function that looks for them again. */
export function useMediaDevices() {
  const [devices, setDevices] = useState<readonly MediaDeviceInfo[]>([]);
  const read = useCallback(async () => {
    // `mediaDevices` is missing on pages that weren't loaded over HTTPS.
    const found = await navigator.mediaDevices?.enumerateDevices().catch(() => []);
    // Until the user allows the microphone, browsers may list devices without an id.
    setDevices((found ?? []).filter(({ deviceId }) => deviceId));
  }, []);
  useEffect(() => void read(), [read]);
  return { devices, read };
}
