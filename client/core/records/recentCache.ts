/** An LRU cache with up to `maxEntries` values. */
export function createRecentCache<Value>(maxEntries: number) {
  const entries = new Map<string, Value>();
  function set(key: string, value: Value): Value {
    // A Map leaves an existing key in its old place, so the key must be deleted first to move to
    // the end.
    entries.delete(key);
    entries.set(key, value);
    // Keys come in insertion order, so the first one was used least recently.
    const [oldest] = entries.keys();
    if (entries.size > maxEntries && oldest !== undefined) entries.delete(oldest);
    return value;
  }
  function get(key: string): Value | undefined {
    const cached = entries.get(key);
    // Storing the value again marks it as recently used. A stored undefined counts as missing.
    return cached === undefined ? undefined : set(key, cached);
  }
  return { get, set, getOrCreate: (key: string, make: () => Value): Value => get(key) ?? set(key, make()) };
}
