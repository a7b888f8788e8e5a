/**
 * Creates a cache for GPU resources. The resource for each key is created once, and shared by everyone who uses the cache.
 */
export function createCache<Key, Value extends { dispose(): void }>() {
  const made = new Map<Key, Value>();
  return {
    get(key: Key, make: () => Value): Value {
      const known = made.get(key);
      if (known) return known;
      const value = make();
      made.set(key, value);
      return value;
    },
    /** Call this after disposing everything that uses the cached resources. */
    dispose(): void {
      for (const value of made.values()) value.dispose();
      made.clear();
    },
  };
}
