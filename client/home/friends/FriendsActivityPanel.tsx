export default function FriendsActivityPanel() {
  return null;
}
