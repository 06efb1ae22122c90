/*
 * Runs the CRM calls against the demo company and checks the helpers for filters and times. Each
 * test starts with a company of its own, signed in as the seller, so records made in one don't
 * reach the next. The tests of writing let an answer get lost and then count the records, because
 * a repeated request must not leave a second one. The time tests pass their own "now" and so don't
 * depend on the day they run.
 */
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { startAs } from 'demo/user';
import { initI18n } from '@/i18n/i18n';
import { type ActivityInput, completeActivity, createActivity, fetchActivity } from './activities';
import { nextBody } from './activity/nextStep';
import { type ChannelInput, fetchChannel, fetchChannels, saveChannel } from './channels';
import { createDeal, fetchDeal, fetchDeals, makeDealOffer, setDealStage, setOfferStatus } from './deals';
import { crmErr } from './errors';
import { cleanFilters, PRESETS, sameFilters, toQuery } from './leadFilters';
import { fetchLead } from './leads';
import { dayWhen, quickDues } from './times';

// The expected texts are in Azerbaijani and come from the translations, which have to be loaded
// before the first test.
beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('seller');
});
/**
 * Arms a fault for the next request that matches, so it has to stand directly before the call
 * whose answer is to be lost.
 */
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
/**
 * A function and not a constant, since company is replaced before each test.
 */
const me = () => company.people.find((one) => one.key === 'seller')?.id;
/** A lead of the seller's with one planned call. */
const openCall = (): Row => {
  const { crmLeads, crmActivities } = company.tables;
  const open = crmActivities.filter((one) => one.status === 'open');
  // The call must be the only open activity of its lead. With another one still planned, ending it
  // without a next step would not have to be refused, and the first check below would prove
  // nothing.
  return open.find(
    ({ kind, lead_id }) =>
      kind === 'call' &&
      crmLeads.some((lead) => lead.id === lead_id && lead.owner_id === me() && !lead.customer_id) &&
      open.filter((one) => one.lead_id === lead_id).length === 1,
  ) as Row;
};

test('a call ends with what comes next, and is logged once though its answer is lost', async () => {
  const { id, lead_id } = openCall();
  const talked = { outcome: 'Qiymət istədi', call_result: 'talked', duration_min: 4 } as const;
  // The refusal is turned into its message by crmErr. The call stays open after it, so the same id
  // can be completed further down.
  const refused = await completeActivity(id, { ...talked, next: null }).catch(crmErr);
  expect(refused).toBe('Növbəti addımı yazın');
  // A subject of blanks counts as none, and the kind's own name, "Görüş", takes its place.
  const next = nextBody({ kind: 'meeting', subject: ' ', due: `${day(2)}T06:00:00.000Z` });
  expect(next.subject).toBe('Görüş');
  loses('POST /crm/activities');
  await completeActivity(id, { ...talked, next });
  expect((await fetchActivity(id)).status).toBe('done');

  // Counted after the call is done, so that the note alone accounts for the difference of one.
  const before = (await fetchLead(lead_id)).activities.length;
  const note: ActivityInput = {
    ...{ kind: 'note', subject: 'Qeyd', lead_id, done: true, outcome: 'Anbarı böyükdür', next: null, skip_next: true },
  };
  loses('POST /crm/activities');
  await createActivity(note);
  expect((await fetchLead(lead_id)).activities).toHaveLength(before + 1);
});

test('a deal is won by the offer that the customer accepts, each step once though its answer is lost', async () => {
  const [lead] = company.tables.crmLeads.filter((one) => one.owner_id === me() && !one.customer_id);
  const line = { plan_id: null, name: 'Soyuducu', kind: 'one_off', cycle: null, qty: '2', unit: 'əd' };
  const lines = [{ ...line, unit_price: '450.00', discount_pct: '0' }] as never;
  // Asks for all states, so that the count doesn't change when a deal is closed.
  const count = async () => (await fetchDeals({ state: 'all' })).total;
  const before = await count();
  const wanted = { title: 'İki soyuducu', customer_id: null, expected_close: null, discount_pct: '0', note: null };
  loses('POST /crm/deals');
  const { id } = (await createDeal({ ...wanted, lead_id: lead.id, lines })) as { id: string };
  // Plus two would mean that the deal was sent again, plus nothing that it never arrived.
  expect(await count()).toBe(before + 1);

  loses('POST /crm/deals');
  await makeDealOffer(id, { valid_until: null, follow_up_at: null }); // until the server's own day
  const { offers } = await fetchDeal(id);
  expect(offers).toHaveLength(1);
  loses('POST /crm/offers');
  await setOfferStatus(offers[0].id, id, 'accepted');

  const lost = company.tables.dealStages.find((one) => one.kind === 'lost');
  // The reason is left null on purpose: a move to a lost stage must be rejected, and by its code,
  // not its words.
  const move = setDealStage(id, { stage_id: lost?.id as string, lost_reason_id: null, note: null });
  await expect(move).rejects.toMatchObject({ code: 'lost_reason_required' });
});

test('a channel is there once after a lost answer, with its secrets, which the phone has not kept', async () => {
  company = await startAs('sales-head');
  // Without its id the copy passes as a new channel. It still carries fields that only an answer
  // has, hence the cast below.
  const { id: _, ...usual } = await fetchChannel(company.tables.crmChannels[2].id);
  // A fetched channel tells only whether secrets are set, so the copy needs its own. Its new name
  // matters as well: saveChannel compares kind, name, is_active and owner_mode, and the other
  // three equal those of the channel it was copied from.
  const secrets = { meta_page_token: 'page-secret', meta_app_secret: 'app-secret' };
  const body = { ...usual, ...secrets, name: 'İkinci səhifə' } as unknown as ChannelInput;
  loses('POST /crm/channels');
  const { id } = (await saveChannel(null, body)) as { id: string };
  expect((await fetchChannels()).filter((one) => one.name === body.name)).toHaveLength(1);
  expect((await fetchChannel(id)).meta_page_token_set).toBe(true);
});

test('what is usual is no filter, and a search is none of a saved view', () => {
  // Of the repeated q the first value counts. The state "open" is the usual one and drops out, as
  // do the empty idle and the unknown other, which leaves q and sort.
  const typed = { q: ['su', 'x'], state: 'open', sort: 'name', idle: '', other: '1' };
  expect(cleanFilters(typed)).toEqual({ q: 'su', sort: 'name' });
  expect(sameFilters({ ...PRESETS.meetings, q: 'su', state: 'open' }, PRESETS.meetings)).toBe(true);
  expect(sameFilters(PRESETS.idle, PRESETS.overdue)).toBe(false);
  expect(toQuery(PRESETS.idle)).toMatchObject({ idle_days: 14, state: 'open', sort: 'next', mine: false });
});

/**
 * Months count from 0, so 2 is March, and the hours are local ones.
 */
const friday = (hour: number, minute = 0) => new Date(2026, 2, 6, hour, minute);
test.each([
  [14, 59, '2026-03-06 15'],
  [15, 0, '2026-03-07 10'],
])('at %i:%i the first usual time is %s', (hour, minute, first) => {
  // The border is 15:00: a minute before, the first offer is still 15:00 the same day; from then
  // on it is 10:00 the next day.
  const [{ iso }] = quickDues(friday(hour, minute).getTime());
  const at = new Date(iso);
  expect(`2026-03-0${at.getDate()} ${at.getHours()}`).toBe(first);
});

// Now is Friday 23:45. Five past midnight is only 20 minutes away and yet "tomorrow", as calendar
// days count, and 1 April is 25 + 1 = 26 days off. An end of null is shown as an hour after the
// start, 23:30-00:30, while undefined shows no end at all.
test.each([
  [friday(23, 30), null, 'Cüm 6 mar, 23:30-00:30 (bu gün)'],
  [new Date(2026, 2, 7, 0, 5), undefined, 'Şən 7 mar, 00:05 (sabah)'],
  [new Date(2026, 2, 4, 9), new Date(2026, 2, 4, 10, 30), 'Çər 4 mar, 09:00-10:30 (2 gün əvvəl)'],
  [new Date(2026, 3, 1, 9), undefined, 'Çər 1 apr, 09:00 (26 gün sonra)'],
])('%s to %s is told by the calendar: %s', (start, end, told) => {
  expect(dayWhen(start.toISOString(), end === null ? null : end?.toISOString(), friday(23, 45).getTime())).toBe(told);
});
