import { useCallback, useEffect, useState } from 'react';

/** The microphones and speakers at the time of the last reading. */
export function useMediaDevices() {
  const [devices, setDevices] = useState<readonly MediaDeviceInfo[]>([]);
  const read = useCallback(async () => {
    // Absent on pages that are not secure.
    const found = await navigator.mediaDevices?.enumerateDevices().catch(() => []);
    // Until the microphone is allowed, a browser may tell that there are devices, but not which.
    setDevices((found ?? []).filter(({ deviceId }) => deviceId));
  }, []);
  useEffect(() => void read(), [read]);
  return { devices, read };
}
