/*
 * Ties push delivery on the phone to the session: one exported function sets pushes up, the other
 * ends them. Setup goes through permission, channel and listeners to the plugin's own
 * registration, and any failure on the way leaves it open to another attempt. The token arrives
 * later through a listener, which stores it here and sends it to the server. Stopping clears the
 * shared state and hands the stored token to the caller.
 */
import { ignoreFailure } from '../async.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { isNativeAndroid } from '../platform/platform.ts';
import { api } from '../requests/api.ts';
import { openPushData } from './pushTarget.ts';

/** True once registration has started. */
let isRegistered = false;
let token: string | null = null;

/** Only the Android app loads this. */
const loadPlugin = () => import('@capacitor/push-notifications');

/** Registers this phone for pushes, if its user allows them. After a failure, the next sign-in tries again. */
export async function registerAndroidPush(): Promise<void> {
  if (!isNativeAndroid || isRegistered) return;
  // Set before the first await, so that a second call during the permission dialog returns at once
  // instead of registering twice.
  isRegistered = true;
  const isDone = await register().catch(() => false);
  if (!isDone) isRegistered = false;
}

async function register(): Promise<boolean> {
  const { PushNotifications: plugin } = await loadPlugin();
  const current = await plugin.checkPermissions();
  // Only the two prompt states open a dialog. A "denied" goes on unchanged and ends in false, so
  // the next sign-in checks the permission again.
  const mayAsk = current.receive === 'prompt' || current.receive === 'prompt-with-rationale';
  const { receive } = mayAsk ? await plugin.requestPermissions() : current;
  if (receive !== 'granted') return false;

  const channel = plugin.createChannel({
    id: 'quorvel_messages',
    name: 'Messages & Calls',
    description: 'Direct messages, mentions, calls and voice activity.',
    importance: 5,
    visibility: 1,
    sound: 'default',
  });
  await ignoreFailure(channel, 'Android then uses its own channel');

  // Listeners left from an earlier attempt would otherwise handle each token and each tap a second
  // time.
  await plugin.removeAllListeners();
  await plugin.addListener('registration', ({ value }) => {
    token = value;
    const registering = retryUntilAnswered(() => api.registerPushToken(value, 'android'));
    void ignoreFailure(registering, 'the next sign-in registers it again');
  });
  // This error comes as an event, possibly after `register` has returned true, so the flag must be
  // cleared here as well.
  await plugin.addListener('registrationError', () => {
    isRegistered = false;
  });
  await plugin.addListener('pushNotificationActionPerformed', ({ notification }) =>
    openPushData(notification.data),
  );
  // Comes last, so that the listeners are in place before a token or an error can arrive.
  await plugin.register();
  return true;
}

/** Stops pushes to this phone and removes its notifications. Returns the phone's push token, if it has one. */
export async function stopAndroidPush(): Promise<string | null> {
  // Read before the reset below, because the caller still needs the old token.
  const ended = token;
  isRegistered = false;
  token = null;
  if (!isNativeAndroid) return null;
  const { PushNotifications: plugin } = await loadPlugin();
  await ignoreFailure(plugin.removeAllListeners(), 'a new registration removes them first');
  await ignoreFailure(plugin.unregister(), 'the server is notified, too');
  await ignoreFailure(plugin.removeAllDeliveredNotifications(), 'the user may have removed them');
  return ended;
}
