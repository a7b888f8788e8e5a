/** The client's version: shown in the settings, and whose release notes the user has or has not seen. */
export { version as APP_VERSION } from '../../../package.json';
