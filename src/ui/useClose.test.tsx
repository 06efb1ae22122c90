import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useState } from 'react';
import { Text } from 'react-native';
import { phone } from '@/platform/twins/phone';
import { useAskBack } from './useAskBack';
import { useClose } from './useClose';

let close: () => void;
let typed = false;
const Form = () => {
  const [, draw] = useState(0);
  const leave = useClose('/list' as never);
  close = () => {
    leave();
    draw(1); // as the end of an action does
  };
  useAskBack(() => typed);
  return <Text>form</Text>;
};
const page = (name: string) => () => <Text>{name}</Text>;
const show = (initialUrl: string) =>
  renderRouter(
    { _layout: () => <Stack />, index: page('home'), list: page('list'), form: Form, other: page('other') },
    { initialUrl },
  );
const go = (work: () => void) => act(async () => work());

test('a form closes when its work is done, also one that a link has opened', async () => {
  const { getPathname } = show('/');
  await go(() => router.push('/form' as never));
  await go(() => close());
  expect(getPathname()).toBe('/');
  await go(() => router.replace('/form' as never));
  await go(() => close());
  expect(getPathname()).toBe('/list');
});

test('a form under another screen closes when it is returned to; one that was left closes nothing', async () => {
  const { getPathname } = show('/');
  await go(() => router.push('/form' as never));
  await go(() => router.push('/other' as never));
  await go(() => close());
  expect(getPathname()).toBe('/other');
  await go(() => router.back());
  expect(getPathname()).toBe('/');

  await go(() => router.push('/form' as never));
  await go(() => router.back());
  await go(() => router.push('/other' as never));
  await go(() => close());
  expect(getPathname()).toBe('/other');
});

test('"back" asks before it loses what was typed, and a form whose work is done just closes', async () => {
  const { getPathname } = show('/');
  const back = () => go(() => router.back());
  const answer = (nth: number) => go(() => phone.alerts.at(-1)?.buttons?.[nth].onPress?.());
  const open = () => go(() => router.push('/form' as never));
  typed = true;
  await open();
  await back();
  await answer(0);
  expect(getPathname()).toBe('/form');
  await back();
  await answer(1);
  expect(getPathname()).toBe('/');
  await open();
  await go(() => close());
  expect(getPathname()).toBe('/');
  typed = false;
  await open();
  await back();
  expect(getPathname()).toBe('/');
  expect(phone.alerts).toHaveLength(2);
});
