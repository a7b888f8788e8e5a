import { useEffect, useState } from 'react';

/**
 * Returns a value saved on this device, and a function to change it. Also updates when another window changes the value.
 */
export function useSavedValue<Value>(key: string, load: () => Value, save: (value: Value) => void) {
  const [value, setValue] = useState(load);
  useEffect(() => {
    const follow = (event: StorageEvent) => event.key === key && setValue(load);
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, [key, load]);
  const keep = (next: Value) => {
    setValue(() => next);
    save(next);
  };
  return [value, keep] as const;
}
