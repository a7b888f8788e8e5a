/*
 * Declares the HTTP calls for friendships and blocks, and the hub events about them. Calls that
 * change something declare no answer, and they identify the person by id, except
 * `sendFriendRequest`, which sends a user name.
 */
import { del, get, post } from '../endpoint.ts';
import { userPath } from '../pathArgs.ts';
import { PERSON, type PublicUser } from './session.ts';

export type FriendRequest = { readonly user: PublicUser; readonly direction: 'incoming' | 'outgoing' };

export const friendEndpoints = {
  friends: get('/api/friends').answers<readonly PublicUser[]>([PERSON]),
  pendingFriends: get('/api/friends/pending').answers<readonly FriendRequest[]>([{ user: PERSON }]),
  sendFriendRequest: post('/api/friends/request', (userName: string) => ({ body: { userName } })),
  acceptFriend: post('/api/friends/{userId}/accept', userPath),
  /** Also withdraws a request that the user has sent. */
  declineFriend: post('/api/friends/{userId}/decline', userPath),
  removeFriend: del('/api/friends/{userId}', userPath),
  blocks: get('/api/blocks').answers<readonly PublicUser[]>([PERSON]),
  block: post('/api/blocks/{userId}', userPath),
  unblock: del('/api/blocks/{userId}', userPath),
};

export type FriendHubEvents = {
  /**
   * Carries no data, so a listener has to load the lists again to learn what changed.
   */
  FriendsChanged: [];
  FriendRequestReceived: [from: PublicUser];
};
