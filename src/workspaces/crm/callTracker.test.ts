import { act, renderHook } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { router } from 'expo-router';
import { AppState } from 'react-native';
import { phone } from '@/platform/twins/phone';
import { startCall, useCallReturn, useCrmCallStore } from './callTracker';

const START = new Date('2026-03-06T10:00:00Z').getTime();
const asked = jest.spyOn(router, 'navigate').mockImplementation(() => {});
const listen = jest.spyOn(AppState, 'addEventListener');
const turns = (state: 'active' | 'background') => act(() => listen.mock.lastCall?.[1](state));

beforeEach(() => {
  jest.useFakeTimers({ now: START });
  asked.mockClear();
  phone.opensLinks = true;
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
  ['no dialler opens', false, 0],
  ['the dialler never comes to the front', true, 1_500],
])('the result is asked for without a length when %s', async (_, opened, wait) => {
  phone.opensLinks = opened;
  await startCall('+994501112233', 'lead-1');
  expect(asked).toHaveBeenCalledTimes(wait ? 0 : 1);
  jest.advanceTimersByTime(wait);
  expect(asked.mock.calls).toEqual([['/crm/call-result?lead=lead-1']]);
});

test('the next one who signs in is not asked about it', async () => {
  const company = startCompany();
  await signInAs(company, 'seller');
  await startCall('+994501112233', 'lead-1');
  await signInAs(company, 'sales-head');
  expect(useCrmCallStore.getState().pending).toBeNull();
});
