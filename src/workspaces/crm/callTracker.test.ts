import { act, renderHook } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { router } from 'expo-router';
import { AppState, Linking } from 'react-native';
import { startCall, useCallReturn, useCrmCallStore } from './callTracker';

const START = new Date('2026-03-06T10:00:00Z').getTime();
const asked = jest.spyOn(router, 'navigate').mockImplementation(() => {});
const opens = jest.spyOn(Linking, 'openURL');
const listen = jest.spyOn(AppState, 'addEventListener');
const turns = (state: 'active' | 'background') => act(() => listen.mock.lastCall?.[1](state));

beforeEach(() => {
  jest.useFakeTimers({ now: START });
  asked.mockClear();
  opens.mockResolvedValue(true);
  renderHook(useCallReturn);
});
afterEach(() => jest.useRealTimers());

test('who comes back from a call enters its result, with its length in begun minutes', async () => {
  await startCall('+994501112233', 'lead-1', 'act-1');
  turns('background');
  jest.advanceTimersByTime(181_000);
  expect(asked).not.toHaveBeenCalled();
  turns('active');
  turns('active');
  expect(asked.mock.calls).toEqual([['/crm/call-result?lead=lead-1&minutes=4&activity=act-1']]);
});

test.each([
  ['no dialler opens', false],
  ['the dialler never comes to the front', true],
])('the result is asked for without a length when %s', async (_, opened) => {
  if (!opened) opens.mockRejectedValue(new Error('no dialler'));
  await startCall('+994501112233', 'lead-1');
  jest.advanceTimersByTime(2_000);
  expect(asked.mock.calls).toEqual([['/crm/call-result?lead=lead-1']]);
});

test('the next one who signs in is not asked about it', async () => {
  const company = startCompany();
  await signInAs(company, 'seller');
  await startCall('+994501112233', 'lead-1');
  await signInAs(company, 'sales-head');
  expect(useCrmCallStore.getState().pending).toBeNull();
});
