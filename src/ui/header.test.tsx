import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useState } from 'react';
import { Text } from 'react-native';
import { useAuthStore } from '@/core/session';
import { i18n, initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { manageStackOptions, placeTitle, stackScreenOptions } from './header';
import { useAction } from './useAction';
import { useAskBack } from './useAskBack';
import { useClose } from './useClose';
import { useStay } from './useStay';

beforeAll(() => initI18n());

test.each([
  ['in the middle', [400, 80, 0, 100], { left: 150, width: 100 }],
  ['in the middle, between buttons', [400, 80, 48, 100], { left: 150, width: 100 }],
  ['moved away from the buttons', [400, 80, 130, 140], { left: 108, width: 134 }],
  ['moved just as far as needed', [400, 60, 130, 140], { left: 102, width: 140 }],
  ['narrowed', [360, 150, 90, 300], { left: 178, width: 64 }],
  ['nowhere', [200, 150, 90, 300], { left: 178, width: 0 }],
] as const)('a title stands %s', (_, [window, back, end, title], place) => {
  expect(placeTitle(window, back, end, title)).toEqual(place);
});

test('the back pill names the screen before, unless it has only a route name', () => {
  const app = renderRouter(
    {
      'manage/_layout': () => <Stack screenOptions={manageStackOptions} />,
      'manage/index': () => <Stack.Screen options={{ title: 'Satış' }} />,
      'manage/list': () => <Text>rows</Text>,
      'manage/card': () => <Text>card</Text>,
    },
    { initialUrl: '/manage' },
  );
  expect(screen.getByText('Geri')).toBeTruthy();
  act(() => router.push('/manage/list' as never));
  expect(screen.getByRole('button', { name: 'Satış' })).toBeTruthy();
  act(() => router.push('/manage/card' as never));
  fireEvent.press(screen.getByText('Geri'));
  expect(app.getPathname()).toBe('/manage/list');
});

test('the name of the screen before gives way to a title that would be cut', () => {
  const long = 'Konsiqnasiya üzrə hesablaşmalar';
  const hidden = { includeHiddenElements: true };
  renderRouter(
    {
      'manage/_layout': () => <Stack screenOptions={manageStackOptions} />,
      'manage/index': () => <Stack.Screen options={{ title: 'Satış' }} />,
      'manage/list': () => <Stack.Screen options={{ title: 'Siyahı' }} />,
      'manage/card': () => <Stack.Screen options={{ title: long }} />,
    },
    { initialUrl: '/manage' },
  );
  act(() => router.push('/manage/list' as never));
  act(() => router.push('/manage/card' as never));
  const widthOf = (element: unknown, width: number) =>
    fireEvent(element as never, 'layout', { nativeEvent: { layout: { width } } });
  widthOf(screen.getByRole('button', { name: 'Siyahı' }), 150);
  expect(screen.getByRole('button', { name: 'Siyahı' })).toBeTruthy();
  widthOf(screen.getAllByText(long, hidden)[0], 2000);
  const back = () => screen.getByRole('button', { name: 'Geri' });
  expect(within(back()).getByText('Geri')).toBeTruthy();
  widthOf(back(), 94);
  expect(within(back()).queryByText('Geri')).toBeNull(); // the arrow alone, by the same name
  expect(screen.getByRole('header', { name: long }).props.numberOfLines).toBe(2);
});

test('a screen that a link has opened is not left while something is on its way', async () => {
  function Form() {
    const [busy, setBusy] = useState(true);
    useStay(busy);
    return <Text onPress={() => setBusy(false)}>done</Text>;
  }
  const app = renderRouter(
    { index: () => null, 'field/_layout': () => <Stack screenOptions={stackScreenOptions} />, 'field/form': Form },
    { initialUrl: '/field/form' },
  );
  await act(async () => void fireEvent.press(screen.getByLabelText('Back')));
  expect(app.getPathname()).toBe('/field/form');
  fireEvent.press(screen.getByText('done'));
  await act(async () => void fireEvent.press(screen.getByLabelText('Back')));
  expect(app.getPathname()).toBe('/');
});

test.each([
  ['/manage/form', '/manage'],
  ['/pos/form', '/'],
])('from %s, opened by a link, "back" leads to %s, whether something was typed or not', async (address, home) => {
  useAuthStore.setState({ claims: { role: 'owner' } as never });
  let typed = false;
  function Form() {
    useAskBack(() => typed);
    return <Text>form</Text>;
  }
  const manage = () => <Stack screenOptions={manageStackOptions} />;
  const pos = () => <Stack screenOptions={stackScreenOptions} />;
  const app = renderRouter(
    {
      ...{ index: () => null, 'manage/_layout': manage, 'manage/index': () => null, 'manage/form': Form },
      ...{ 'pos/_layout': pos, 'pos/form': Form },
    },
    { initialUrl: address },
  );
  const back = () => act(async () => void fireEvent.press(screen.getByRole('button', { name: /^(Geri|Back)$/ })));
  await back();
  expect(app.getPathname()).toBe(home);
  typed = true;
  act(() => router.replace(address as never));
  await back();
  expect(app.getPathname()).toBe(address);
  await act(async () => pressAlert(i18n.t('mobile.common.leave')));
  expect(app.getPathname()).toBe(home);
});

test('a form that holds its screen while it saves is left by itself, also before it has been drawn as done', async () => {
  let go = () => {};
  const until = () =>
    new Promise<void>((done) => {
      go = done;
    });
  function Form() {
    const { busy, run } = useAction();
    useStay(busy !== null);
    const close = useClose('/');
    const save = async () => {
      await until();
      close();
      await until();
    };
    return <Text onPress={() => run('save', save)}>save</Text>;
  }
  const app = renderRouter(
    {
      'field/_layout': () => <Stack screenOptions={stackScreenOptions} />,
      'field/index': () => null,
      'field/form': Form,
    },
    { initialUrl: '/field' },
  );
  act(() => router.push('/field/form' as never));
  fireEvent.press(screen.getByText('save'));
  await act(async () => void fireEvent.press(screen.getByLabelText('Back')));
  expect(app.getPathname()).toBe('/field/form');
  await act(async () => go());
  expect(app.getPathname()).toBe('/field');
  await act(async () => go());
});
