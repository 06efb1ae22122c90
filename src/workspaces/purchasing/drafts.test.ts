import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { settleScope } from '@/core/scope';
import { useFormDraft } from './drafts';

jest.useFakeTimers();

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'buyer');
  await settleScope();
});

const without = (payload: string, booked: string) => payload.replace(booked, '').trim() || null;
const form = (start = '') =>
  renderHook((value: string) => useFormDraft({ formKey: 'quick_buy', value, hasContent: value !== '', without }), {
    initialProps: start,
  });
const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const stored = () => company.tables.formDrafts.map((draft) => draft.payload);

test('the server has what the form holds, also when it changes back while a store runs', async () => {
  const { rerender, result } = form('tea');
  await wait(1600);
  company.faults.next({ kind: 'delay', match: 'PUT /drafts', ms: 1000 });
  rerender('tea and milk');
  await wait(1600);
  rerender('tea');
  await wait(4000);
  expect(stored()).toEqual(['tea']);
  expect(result.current.status).toBe('saved');
});

test('what could not be stored is tried once more when the form is left', async () => {
  const { unmount, result } = form('tea');
  company.faults.next({ kind: 'dead', match: 'PUT /drafts' });
  await wait(1600);
  await waitFor(() => expect(result.current.status).toBe('failed'));
  unmount();
  await wait(100);
  expect(stored()).toEqual(['tea']);
});

test('a draft is only restored once what is on the screen is stored', async () => {
  const earlier = form('tea');
  earlier.unmount();
  await wait(100);
  const { result } = form('milk');
  await waitFor(() => expect(result.current.others).toHaveLength(1));
  const [tea] = result.current.others;
  company.faults.next({ kind: 'status', match: 'PUT /drafts', status: 409, code: 'too_many_drafts' });
  await act(async () => void (await expect(result.current.restore(tea)).rejects.toThrow()));
  expect(result.current.others).toEqual([tea]);
  await act(async () => void expect(await result.current.restore(tea)).toBe('tea'));
  expect(result.current.others).toMatchObject([{ payload: 'milk' }]);
});

test('a booked draft is not offered again though it could not be deleted', async () => {
  const { result, unmount } = form('tea');
  await wait(1600);
  company.faults.next({ kind: 'dead', match: 'DELETE /drafts' });
  await act(async () => result.current.clear());
  unmount();
  expect(stored()).toEqual(['tea']);
  const { result: next } = form();
  await wait(100);
  expect(next.current.others).toEqual([]);
  expect(stored()).toEqual([]);
});

test('what is booked leaves a draft, and the rest stays, also when the drafts can not be read at that moment', async () => {
  const { unmount, result: first } = form('tea milk');
  await wait(1600);
  const id = first.current.id();
  unmount();
  const { result, unmount: leave } = form();
  await wait(100);
  company.faults.next({ kind: 'dead', match: '/drafts', times: 2 });
  await act(() => result.current.amend(id, 'milk'));
  expect(result.current.others).toMatchObject([{ payload: 'tea' }]);
  expect(stored()).toEqual(['tea milk']);
  leave();
  company.faults.clear();
  const { result: next } = form();
  await wait(100);
  expect(next.current.others).toMatchObject([{ payload: 'tea' }]);
  expect(stored()).toEqual(['tea']);
});
