import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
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

/** Waits for a message. */
export const told = (title: Name) => waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(title));
