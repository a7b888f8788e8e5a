/** The client's version: shown in the settings, and whose release notes the user has or has not seen. */
export const APP_VERSION = '0.1.155';
