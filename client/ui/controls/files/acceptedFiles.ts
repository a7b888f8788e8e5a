/** True if the browser's file dialog would have offered this file. Needed for dropped files, which browsers don't check. */
export function isAccepted(
  { name, type }: { name: string; type: string },
  accept: string | undefined,
): boolean {
  const kinds = accept?.toLowerCase().split(',') ?? [];
  return (
    !accept ||
    kinds
      .map(kind => kind.trim())
      .some(kind => {
        if (kind.startsWith('.')) return name.toLowerCase().endsWith(kind);
        return kind.endsWith('/*') ? type.startsWith(kind.slice(0, -1)) : type === kind;
      })
  );
}
