import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { FlatList, ScrollView } from 'react-native';
import { settleScope } from '@/core/scope';
import { phone } from '@/platform/twins/phone';
import { signInAs, startCompany } from './testing';

// What a user does, for the tests of screens. Of several things with a name the last is meant: a sheet lies above its page.

type Name = string | RegExp;

/** The demo company, with one of its people signed in on a phone that holds no other company's data. */
export async function startAs(person: string) {
  const company = startCompany();
  await signInAs(company, person);
  await settleScope();
  return company;
}

/** Gives what opens an address in an app of these screens alone. */
export const appOf =
  (screens: Parameters<typeof renderRouter>[0], under = '') =>
  (path: string) =>
    renderRouter(screens, { initialUrl: under + path });

export async function press(text: Name, nth = -1) {
  const found = await screen.findAllByText(text);
  await act(async () => void fireEvent.press(found.at(nth)!));
}

/** Also one that shows an icon alone. */
export async function pressButton(name: Name, nth = -1) {
  const found = await screen.findAllByRole('button', { name });
  await act(async () => void fireEvent.press(found.at(nth)!));
}

export async function type(field: Name, text: string, nth = -1) {
  const found = await screen.findAllByLabelText(field);
  await act(async () => void fireEvent.changeText(found.at(nth)!, text));
}

const ROW = 40; // high
const FAR = 99_999;

/** Scrolls through a long list: it draws its rows bit by bit, as far as they are measured. */
export async function scrollToEnd() {
  const list = await waitFor(() => screen.UNSAFE_getByType(FlatList));
  const at = (y: number, height: number) => ({ nativeEvent: { layout: { x: 0, y, width: 360, height } } });
  const rows = () => list.findAll(({ type }) => (type as { name?: string }).name === 'CellRenderer');
  for (let tries = 0; tries < 40 && rows().length < list.props.data.length; tries++) {
    await act(async () => {
      const { onLayout, onContentSizeChange } = list.findAllByType(ScrollView)[0].props;
      onLayout(at(0, FAR));
      onContentSizeChange(360, FAR);
      for (const { props } of rows()) props.onCellLayout(at(props.index * ROW, ROW), props.cellKey, props.index);
      jest.advanceTimersByTime(60);
    });
  }
}

/** Waits for a message. */
export const told = (title: Name) => waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(title));
