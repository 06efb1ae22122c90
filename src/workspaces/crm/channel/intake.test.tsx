import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { EXAMPLE_SHEET } from 'demo/crm/leadImport';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs } from 'demo/user';
import { RefreshControl } from 'react-native';
import LeadImport from '@/app/(app)/crm/import';
import ChannelScreen from '@/app/(app)/crm/intake/[id]';
import ChannelFormScreen from '@/app/(app)/crm/intake/form';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { payloadText } from './facts';
import { bodyOf, type ChannelForm, mapLine, NEW_CHANNEL, ruleLine } from './form';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('sales-head');
});
const open = appOf(
  { 'crm/intake/[id]': ChannelScreen, 'crm/intake/form': ChannelFormScreen, 'crm/import': LeadImport },
  '/crm',
);

test.each<[string, Partial<ChannelForm>, page: string | null, app: string | null]>([
  ['left alone', { kind: 'meta' }, null, null],
  ['typed', { kind: 'meta', page_token: { typed: ' new ', removed: false } }, 'new', null],
  ['removed', { kind: 'whatsapp', app_secret: { typed: '', removed: true } }, null, ''],
  ['of another kind', { kind: 'google', app_secret: { typed: 'x', removed: false } }, null, null],
])('a secret that was %s', (_, form, meta_page_token, meta_app_secret) =>
  expect(bodyOf({ ...NEW_CHANNEL, ...form })).toMatchObject({ meta_page_token, meta_app_secret }),
);

test('what comes in keeps its names, and lines that say nothing are left out', () => {
  const map = [
    mapLine(' tel ', 'phone'),
    mapLine('__proto__', 'note'),
    mapLine('tel', 'name'),
    mapLine('x'),
    mapLine(),
  ];
  const rules = [ruleLine(), { ...ruleLine(), match: ' soyuducu' }];
  const { field_map, ad_rules } = bodyOf({ ...NEW_CHANNEL, map, rules });
  expect(JSON.stringify(field_map)).toBe('{"tel":"name","__proto__":"note"}');
  expect(ad_rules).toEqual([{ match: ' soyuducu', modules: null, product: null, campaign: null, campaign_id: null }]);
  expect(payloadText({ a: '', b: 0, c: { d: 1 }, e: 'x', f: 2, g: true, h: 'cut' })).toBe(
    'c: {"d":1} · e: x · f: 2 · g: true',
  );
});

test('an address that may have changed is not offered until it has been read again', async () => {
  const [website] = company.tables.crmChannels;
  const before = website.url;
  open(`/intake/${website.id}`);
  await screen.findByText(before);
  company.faults.next({ kind: 'drop', match: 'POST /crm/channels' });
  company.faults.next({ kind: 'dead', match: 'GET /crm/channels' });
  await press(i18n.t('crm.intake.new_token'));
  await act(async () => pressAlert(i18n.t('crm.intake.new_token')));
  await screen.findByText(i18n.t('crm.intake.url_unknown'));
  expect(screen.queryByText(before)).toBeNull();

  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  await screen.findByText(website.url);
  expect(website.url).not.toBe(before);
});

test('a test lead without an answer is sent once', async () => {
  const [website] = company.tables.crmChannels;
  const before = website.log.length;
  open(`/intake/${website.id}`);
  fireEvent.changeText(await screen.findByLabelText(i18n.t('crm.f.phone')), '+994 50 777 66 55');
  losesAnswer(company, '/test', `GET /crm/channels/${website.id}`, 'POST /crm/channels');
  await press(i18n.t('crm.intake.test_send'));
  await screen.findByText(i18n.t('mobile.common.booked.unknown'));
  company.faults.clear();
  await press(i18n.t('crm.intake.test_send'));
  await screen.findByText(new RegExp(i18n.t('crm.intake.test_done', { doc: '' })));
  expect(website.log).toHaveLength(before + 1);
});

test('leads of an import without an answer are not made twice', async () => {
  const uri = 'file:///cache/leads.csv';
  phone.files[uri] = EXAMPLE_SHEET;
  phone.picked = { uri, name: 'leads.csv', mimeType: 'text/csv' };
  open('/import');
  await press(i18n.t('mobile.crm2.imp.pick'));
  await press(i18n.t('crm.imp.preview'));
  const skips = await screen.findByLabelText(i18n.t('crm.imp.skip_dups'));
  fireEvent(skips, 'valueChange', false);
  const made = () => company.tables.crmLeads.filter((one) => one.company === 'Günəş Market').length;
  const before = made();
  company.faults.next({ kind: 'drop', match: 'POST /crm/leads/import' });
  await press(i18n.t('crm.imp.do'));
  await screen.findByText(i18n.t('crm.imp.maybe'));
  expect(made()).toBe(before + 2);
  await press(i18n.t('crm.imp.do'));
  await waitFor(() => screen.getByText(i18n.t('crm.imp.done', { created: 0, skipped: 3 })));
  expect(made()).toBe(before + 2);
});
