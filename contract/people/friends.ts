import { del, get, post } from '../endpoint.ts';
import { ofUser } from '../ofOne.ts';
import type { PublicUser } from './session.ts';

export type FriendRequest = { readonly user: PublicUser; readonly direction: 'incoming' | 'outgoing' };

export const friendEndpoints = {
  friends: get('/api/friends').answers<readonly PublicUser[]>(),
  pendingFriends: get('/api/friends/pending').answers<readonly FriendRequest[]>(),
  sendFriendRequest: post('/api/friends/request', (userName: string) => ({ body: { userName } })),
  acceptFriend: post('/api/friends/{userId}/accept', ofUser),
  /** Also withdraws one's own request. */
  declineFriend: post('/api/friends/{userId}/decline', ofUser),
  removeFriend: del('/api/friends/{userId}', ofUser),
  blocks: get('/api/blocks').answers<readonly PublicUser[]>(),
  block: post('/api/blocks/{userId}', ofUser),
  unblock: del('/api/blocks/{userId}', ofUser),
};

export type FriendHubEvents = {
  FriendsChanged: [];
  FriendRequestReceived: [from: PublicUser];
};
