/** Which screens of other folders there are yet. Whatever leads to one that is missing is left out. */
export const built = { home: false, voice: false };
