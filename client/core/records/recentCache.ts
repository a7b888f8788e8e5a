/** Keeps what was made for the keys that were asked for last, as many as are wanted. Older ones make room. */
export function createRecentCache<Value>(most: number) {
  const kept = new Map<string, Value>();
  function set(key: string, value: Value): Value {
    kept.delete(key);
    kept.set(key, value);
    const [oldest] = kept.keys();
    if (kept.size > most && oldest !== undefined) kept.delete(oldest);
    return value;
  }
  function get(key: string): Value | undefined {
    const known = kept.get(key);
    return known === undefined ? undefined : set(key, known);
  }
  return { get, set, getOrMake: (key: string, make: () => Value): Value => get(key) ?? set(key, make()) };
}
