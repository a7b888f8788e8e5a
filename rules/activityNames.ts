/** Launchers and support programs, in lower case. The desktop's scan for running games leaves them out, too. */
const NON_ACTIVITY_NAMES: readonly string[] = [
  'metadata',
  'riot client',
  'riotclient',
  'steam',
  'steam client',
  'epic games launcher',
  'ea desktop',
  'ea app',
  'origin',
  'ubisoft connect',
  'ubisoft game launcher',
  'rockstar games launcher',
  'social club',
  'battle.net',
  'minecraft launcher',
  'launcher',
  'support',
  'redist',
  '_commonredist',
  'commonredist',
  'directx',
];

/** Whether a program's name is something that a person does. */
export function isActivityName(name: string): boolean {
  const plain = name.trim().toLowerCase();
  return plain !== '' && !NON_ACTIVITY_NAMES.includes(plain);
}
