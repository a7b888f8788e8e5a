/** Such as `clip-Ann_Lee-2026-03-01-18-05-09.webm`, in UTC. */
export function clipFileName(name: string, at: Date): string {
  const plain = name.replace(/[^\p{L}\p{N}_-]+/gu, '_').slice(0, 40);
  return `clip-${plain}-${at.toISOString().slice(0, 19).replace(/[T:]/g, '-')}.webm`;
}
