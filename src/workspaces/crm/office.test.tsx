import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, pressButton, scrollToEnd, startAs, type } from 'demo/user';
import Numbers from '@/app/(app)/crm/numbers';
import Plans from '@/app/(app)/crm/plans/index';
import PlanItem from '@/app/(app)/crm/plans/item';
import Digest from '@/app/(app)/crm/settings/digest';
import Settings from '@/app/(app)/crm/settings/index';
import Item from '@/app/(app)/crm/settings/item';
import OfferSettings from '@/app/(app)/crm/settings/offer';
import Steps from '@/app/(app)/crm/settings/steps';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('sales-head');
});
const open = appOf(
  {
    'crm/numbers': Numbers,
    'crm/plans/index': Plans,
    'crm/plans/item': PlanItem,
    'crm/settings/index': Settings,
    'crm/settings/item': Item,
    'crm/settings/offer': OfferSettings,
    'crm/settings/steps': Steps,
    'crm/settings/digest': Digest,
  },
  '/crm',
);
const loses = (match: string) => company.faults.next({ kind: 'drop', match });

test('a new status is there once after a lost answer; an address with a made-up row changes nothing', async () => {
  const { unmount } = open('/settings');
  await screen.findByText('LİD STATUSLARI');
  await scrollToEnd();
  await press('Əlavə et', 0);
  await type('Ad', 'Gözləyir');
  await press('Təkrar cəhd');
  loses('POST /crm/settings');
  await pressButton('Əlavə et');
  await waitFor(() => expect(screen.queryByLabelText('Ad')).toBeNull());
  const made = company.tables.leadStatuses.filter((one) => one.name === 'Gözləyir');
  expect(made).toMatchObject([{ kind: 'open', action: 'retry', color: null, is_active: true }]);
  unmount();

  for (const address of ['statuses&id=made-up&row={"name":"x"}', '..%2Foffer-settings']) {
    const other = open(`/settings/item?list=${address}`);
    await screen.findByText(i18n.t('mobile.common.gone'));
    expect(screen.queryByLabelText('Ad')).toBeNull();
    other.unmount();
  }
});

test('a plan keeps the price that a colleague has raised while its name was being changed', async () => {
  const plan = company.tables.pricePlans[0];
  open('/plans');
  await press(`${plan.code} · ${plan.name}`);
  await type('Ad', 'Çatdırılma');
  plan.price = '55.00';
  await pressButton('Yadda saxla');
  await screen.findByText(/dəyişib/);
  await pressButton('Yadda saxla');
  await screen.findByText(`${plan.code} · Çatdırılma`);
  expect(Number(plan.price)).toBe(55);
});

test('the offers keep what the phone does not know of their settings', async () => {
  const [settings] = company.tables.offerSettings;
  Object.assign(settings, { offer_footer: 'Bakı', offer_intro: 'Salam' });
  open('/settings/offer');
  await type('ƏDV, %', '18,5');
  await type('Giriş', ' ');
  await pressButton('Yadda saxla');
  await screen.findByText('Yadda saxlandı');
  expect(settings).toMatchObject({ vat_rate: '18.5', offer_intro: null, offer_footer: 'Bakı' });
  await type('Təklif neçə gün etibarlıdır', '0');
  expect(screen.queryByText('Yadda saxlandı')).toBeNull();
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
});

test.each(['', ', also when the answer is lost'])(
  'the leads of old statuses go to the steps chosen%s',
  async (lost) => {
    const { crmLeads, leadStatuses } = company.tables;
    const [fresh] = leadStatuses;
    const count = crmLeads.filter((lead) => lead.status_id === fresh.id).length;
    open('/settings/steps');
    for (const name of [/^Yeni ·/, /^Tələb hazırlanır/, /^Köhnə siyahı/]) {
      await pressButton(name);
      await press('→ Yeni müraciət');
    }
    if (lost) company.faults.next({ kind: 'drop', match: 'POST /crm/sales-steps' });
    await pressButton('Yeni addımlara keç');
    await screen.findByText(/^Keçən lid: [1-9]/);
    const step = leadStatuses.find((one) => one.name === 'Yeni müraciət');
    expect(crmLeads.filter((lead) => lead.status_id === step?.id).length).toBeGreaterThanOrEqual(count);
    expect(screen.getByText('Keçiriləsi status yoxdur')).toBeTruthy();
  },
);

test('a digest that may have gone out is not sent again without a question', async () => {
  open('/settings/digest');
  fireEvent(await screen.findByLabelText('SMS ilə'), 'valueChange', true);
  loses('POST /mgmt/digest');
  await pressButton('İndi göndər');
  await screen.findByText('Cavab gəlmədi: icmal göndərilmiş ola bilər.');
  await pressButton('İndi göndər');
  expect(phone.alerts.at(-1)?.title).toBe('Yenə göndərilsin?');
  await act(async () => pressAlert('İndi göndər'));
  await screen.findByText(/^Göndərildi: /);
  expect(company.tables.digest[0].digest_sms).toBe(false); // the switch was not saved
});

test('one part of the figures that does not come hides no other', async () => {
  company.faults.next({ kind: 'hang', match: '/mgmt/dashboard' });
  company.faults.next({ kind: 'status', match: '/mgmt/projects' });
  open('/numbers');
  await screen.findByText('ABUNƏLƏR');
  expect(screen.queryByText('LAYİHƏLƏR')).toBeNull();
  expect(screen.queryByText('Rəqəmlər gəlmədi')).toBeNull();
});
