import { act, fireEvent } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { renderRouter, screen } from 'expo-router/testing-library';
import SettlementQueue from '@/app/(app)/manager/approval/settlements';
import Approvals from '@/app/(app)/manager/approvals';
import { useFeaturesStore } from '@/core/features';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { useApprovalsStore } from '../approvals';

beforeAll(() => initI18n());

let company: Company;
let asked: string[];
beforeEach(() => {
  useFeaturesStore.getState().reset();
  company = startCompany();
  asked = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    asked.push(String(input).replace(/^.*\/api/, ''));
    return send(input, init);
  };
});

const enter = async (who: string, path: string) => {
  await signInAs(company, who);
  await settleScope();
  return renderRouter(
    {
      'manager/approvals': Approvals,
      'manager/approval/settlements': SettlementQueue,
      'manager/approval/[type]/[id]': () => null,
    },
    { initialUrl: `/manager/${path}` },
  );
};

test('the inbox shows what waits by kind, and the same number stands on its tab and on the home screen', async () => {
  const { customerRequests, depositReturns, salesOrders, settlements } = company.tables;
  for (const rows of [customerRequests, depositReturns, salesOrders, settlements]) rows.length = 0;
  const row = { customer_name: 'Bahar', doc_no: 'X-1', created_at: new Date().toISOString(), lines: [] };
  for (let i = 0; i < 99; i++) salesOrders.push({ ...row, id: `order ${i}`, status: 'submitted', source: 'portal' });
  customerRequests.push({ ...row, id: 'order 0', customer_name: 'Sahil', status: 'pending' });
  const { getPathname } = await enter('manager', 'approvals');
  await screen.findByText('Hamısı · 100');
  expect(screen.getAllByText('99+').length).toBeGreaterThan(0);
  expect(useApprovalsStore.getState().pending).toBe(100);
  expect(asked.filter((path) => path === '/approvals/inbox')).toHaveLength(1);
  await press('Yeni müştəri · 1');
  expect([screen.queryByText('Sahil'), screen.queryByText('Bahar')]).toEqual([expect.anything(), null]);
  await press('Hesablaşma · 0');
  expect(screen.getByText('Təsdiq gözləyən heç nə yoxdur')).toBeTruthy();
  await press('Bütün hesablaşmalar');
  expect(getPathname()).toBe('/manager/approval/settlements');
});

test('who may not see late orders or decide payments is not shown them, nor are they asked for', async () => {
  await enter('secured', 'approvals');
  await screen.findByText(/^Hamısı · /);
  expect([screen.queryByText('Sifariş'), screen.queryByText(/^Təsdiq gözləyən ödəniş/)]).toEqual([null, null]);
  expect(asked.filter((path) => /reorder|field-payments/.test(path))).toEqual([]);
});

test('a company without the approvals feature has no tab for them', async () => {
  useFeaturesStore.getState().set(['manager.approvals'], [['/manager/approvals', 'manager.approvals']], null, null);
  await enter('manager', 'approvals');
  await screen.findByText(/^Hamısı · /);
  expect(screen.queryByText('Təsdiqlər')).toBeNull();
});

test('settlements are found by status, text and expeditor, with the counts for all of them', async () => {
  const { getPathname } = await enter('owner', 'approval/settlements');
  await press(/^Keçirilib · /);
  const [first] = company.tables.settlements.filter((row) => row.status === 'posted');
  const search = screen.getByPlaceholderText('Müştəri, mağaza və ya nömrə');
  await act(async () => void fireEvent.changeText(search, ` ${first.doc_no} `));
  await screen.findByText('Keçirilib · 1');
  await screen.findByText('Gözləyir · 0');
  expect(asked).toContain(`/consignment/settlement-approvals?status=posted&q=${first.doc_no}`);
  await press(first.customer_name);
  expect(getPathname()).toBe(`/manager/approval/settlement/${first.id}`);
});
