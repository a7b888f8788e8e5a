/**
 * Returns the index of the menu item that a key moves to. Arrows wrap around, Home and End jump, and a letter finds the
 * next item that starts with it.
 */
export function getItemForKey(key: string, names: readonly string[], current: number): number | undefined {
  const count = names.length;
  if (count === 0) return undefined;
  if (key === 'ArrowDown' || key === 'ArrowRight') return (current + 1) % count;
  if (key === 'ArrowUp' || key === 'ArrowLeft') return (Math.max(current, 0) + count - 1) % count;
  if (key === 'Home') return 0;
  if (key === 'End') return count - 1;
  if (key.length !== 1 || key === ' ') return undefined;
  const letter = key.toLowerCase();
  const order = names.map((_, step) => (current + 1 + step) % count);
  return order.find(index => names[index]?.trim().toLowerCase().startsWith(letter));
}
