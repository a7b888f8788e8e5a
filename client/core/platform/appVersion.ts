/** The client's version. Shown in the settings, and used to find out which release notes the user hasn't seen. */
export { version as APP_VERSION } from '../../../package.json';
