import { fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { useFeaturesStore } from '@/core/features';
import { useAuthStore } from '@/core/session';
import { initI18n } from '@/i18n/i18n';
import { Hub, type HubItem, type UrgentItem } from './hub';
import { ListRow } from './rows';
import { useLink } from './useLink';

beforeAll(() => initI18n());

const tile = (href: string, more: Partial<HubItem> = {}) => ({ href, icon: 'cash', title: href, ...more }) as HubItem;

function show(props: Partial<Parameters<typeof Hub>[0]> = {}) {
  const items = [
    tile('/x/open', { short: 'Qısa', badge: 0 }),
    tile('/x/mine', { perms: ['no', 'yes'], badge: 3 }),
    tile('/x/theirs', { perms: ['no'] }),
    tile('/off/one'),
  ];
  return renderRouter({ index: () => <Hub items={items} {...props} />, 'x/open': () => <Text>opened</Text> });
}

beforeEach(() => {
  useAuthStore.setState({ claims: { sub: 'u', tid: 't', role: 'cashier', perms: ['yes'] } });
  useFeaturesStore.getState().set(['off'], [['/off', 'off']], null, null);
});

test('a hub shows the tiles that the user may open', () => {
  const app = show();
  expect(screen.getAllByRole('button').map((b) => b.props.accessibilityLabel)).toEqual(['Qısa', '/x/mine']);
  expect(screen.getByText('3')).toBeTruthy();
  expect(screen.queryByText('0')).toBeNull();
  fireEvent.press(screen.getByText('Qısa'));
  expect(app.getPathname()).toBe('/x/open');
});

test('a row that leads to a closed section is no link', () => {
  function Rows() {
    const link = useLink();
    return (
      <>
        <ListRow title="open" onPress={link('/x/open' as never)} />
        <ListRow title="closed" onPress={link('/off/one' as never)} />
      </>
    );
  }
  renderRouter({ index: Rows });
  expect(screen.getAllByRole('button')).toHaveLength(1);
  expect(screen.getByText('closed')).toBeTruthy();
});

test('the all-clear shows once the counts are there', () => {
  show({ urgent: null });
  expect(screen.queryByText('Təcili iş yoxdur')).toBeNull();
  show({ urgent: [] });
  expect(screen.getByText('Təcili iş yoxdur')).toBeTruthy();
});

test('what is urgent in a closed section is told, but leads nowhere', () => {
  const row = (to: string) => ({ to, text: to, icon: 'cash', tint: 'red' }) as UrgentItem;
  const app = show({ urgent: [row('/off/one'), row('/x/open')] });
  fireEvent.press(screen.getByText('/off/one'));
  expect(app.getPathname()).toBe('/');
  fireEvent.press(screen.getByText('/x/open'));
  expect(app.getPathname()).toBe('/x/open');
});
