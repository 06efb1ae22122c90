import { useServerStore } from './server';
import { useAuthStore } from './session';
import { onOtherCompany, onOtherUser, sameUser } from './stored';

const signIn = (sub: string, tid = 'bakery', accessToken = 'token') =>
  useAuthStore.setState({ accessToken, claims: { sub, tid, role: 'cashier' } });
const signOut = () => useAuthStore.setState({ accessToken: null, claims: null });

test('what belongs to a user goes with the next one, also when the start knew his session before the server', () => {
  const gone: string[] = [];
  onOtherUser(() => gone.push('user'));
  onOtherCompany(() => gone.push('company'));
  signIn('nigar');
  useServerStore.setState({ baseUrl: 'https://one.test/api' });
  const check = sameUser();
  signIn('nigar', 'bakery', 'renewed');
  check();
  signOut();
  signIn('nigar');
  expect(gone).toEqual([]);
  signOut();
  signIn('tural');
  expect(gone).toEqual(['user']);
  expect(check).toThrow();
  signIn('tural', 'garage');
  expect(gone.slice(1).sort()).toEqual(['company', 'user']);
});
