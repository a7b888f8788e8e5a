/** Things for the graphics card that are made once for each key, and shared by all who use this cache. */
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
    /** After all that uses them. */
    dispose(): void {
      for (const value of made.values()) value.dispose();
      made.clear();
    },
  };
}
