import { Redirect } from 'expo-router';

/** A server may be newer than the app and open a workspace that this version doesn't have. */
export default function NotFound() {
  return <Redirect href="/feature-off" />;
}
