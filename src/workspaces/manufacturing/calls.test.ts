import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { startAs } from 'demo/user';
import { post } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { fetchGantt, moveWorkOrder } from './board';
import { type BomInput, fetchBom, fetchBoms, saveBom, setBomStatus } from './boms';
import { createEco, ecoAction, fetchEco, fetchEcos } from './ecos';
import { fetchMaintenance, maintenanceAction } from './maintenance';
import { fetchMrp, fetchMrpRun, generateReorderPos, isCreatable, mrpCreate } from './mrp';
import { fetchNcrs } from './ncrs';
import { fetchProductionOrder, receiveGoods } from './productionOrders';
import { decideCheck, fetchQualityChecks, saveCheckDraft } from './qualityChecks';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  company = await startAs('production-head');
});
const refusal = (work: Promise<unknown>) =>
  work.then(
    () => null,
    (e) => e.detail?.code ?? e,
  );
const drop = (match: string) => company.faults.next({ kind: 'drop', match });

test('a recipe is made once after a lost answer, and locked once it is active', async () => {
  const [{ product_id, lines }] = company.tables.boms.filter((one) => one.status === 'active');
  const input: BomInput = {
    ...{ product_id, name: 'Yeni qayda', category: null, bom_type: 'recipe', output_qty: '2', uom: 'kg' },
    ...{ expected_scrap_pct: '0', is_default: false, effective_from: null, effective_to: null, notes: null, lines },
  };
  const before = company.tables.boms.length;
  drop('POST /manufacturing/boms');
  const made = await saveBom(null, input);
  expect(company.tables.boms).toHaveLength(before + 1);

  const draft = await fetchBom(made.id);
  drop('POST /manufacturing/boms');
  expect((await setBomStatus(draft, 'approved')).status).toBe('approved');
  expect((await setBomStatus(draft, 'active')).status).toBe('active');
  expect(await refusal(saveBom(made.id, input))).toBe('bom_not_editable');
});

test('a change order needs two, and then replaces the recipe', async () => {
  const bom = (await fetchBoms({ status: 'active' })).find((one) => one.line_count === 3);
  const input = { bom_id: bom!.id, title: 'Az şəkər', reason: null, requested_by_name: null, effective_date: null };
  const versions = company.tables.boms.length;
  drop('POST /manufacturing/ecos');
  const { id } = await createEco(input);
  expect(company.tables.boms).toHaveLength(versions + 1); // each order makes a version
  const { new_bom_id } = await fetchEco(id);
  expect(await refusal(setBomStatus(await fetchBom(new_bom_id!), 'approved'))).toBe('bom_owned_by_eco');

  await ecoAction(id, { action: 'submit' });
  expect(await refusal(ecoAction(id, { action: 'approve', stage: 'quality' }))).toBe('self_approval');
  await signInAs(company, 'inspector');
  drop('POST /manufacturing/ecos');
  await ecoAction(id, { action: 'approve', stage: 'quality' });
  expect(await refusal(ecoAction(id, { action: 'approve', stage: 'manager' }))).toBe('duplicate_approver');
  await signInAs(company, 'owner');
  expect((await ecoAction(id, { action: 'approve', stage: 'manager' })).status).toBe('applied');
  expect(await fetchBom(new_bom_id!)).toMatchObject({ status: 'active', is_default: true });
  expect((await fetchBom(bom!.id)).status).toBe('archived');
});

test('the owner may approve his own change, with a reason that is recorded', async () => {
  await signInAs(company, 'owner');
  const eco = (await fetchEcos()).find((one) => one.status === 'pending')!;
  company.tables.ecos.find((one) => one.id === eco.id)!.created_by = company.people[0].id;
  const act = { action: 'approve', stage: 'manager' } as const;
  await expect(ecoAction(eco.id, act)).rejects.toMatchObject({ detail: { code: 'self_approval', can_override: true } });
  const { approvals } = await ecoAction(eco.id, { ...act, override_reason: 'Müdir məzuniyyətdədir' });
  expect(approvals![1].override_reason).toBe('Müdir məzuniyyətdədir');
});

test('what was created from the plan is on order, once', async () => {
  const plan = await fetchMrpRun(8);
  expect(Object.keys(plan.counts!).sort()).toEqual(['buy', 'in_stock', 'on_order', 'produce', 'transfer']);
  const chosen = plan.suggestions.filter(
    (one) => isCreatable(one) && one.level === 0 && (one.action !== 'buy' || one.supplier_id),
  );
  const orders = company.tables.productionOrders.length;
  drop('POST /manufacturing/mrp/create');
  const keys = chosen.map(({ key }) => key);
  const { key: unsold } = plan.suggestions.find((one) => one.action === 'buy' && !one.supplier_id)!;
  expect(await mrpCreate(8, [...keys, unsold])).toBeNull(); // found after the lost answer, but for what nobody sells
  expect(company.tables.productionOrders).toHaveLength(orders + chosen.length);
  expect((await fetchMrpRun(8)).suggestions.filter((one) => keys.includes(one.key))).toEqual([]);

  await signInAs(company, 'planner');
  const rule = (await fetchMrp()).rows.find((one) => one.supplier_name && !one.has_open_po)!;
  expect(await generateReorderPos([rule.rule_id])).toBe(1);
  expect((await fetchMrp()).rows.find((one) => one.rule_id === rule.rule_id)?.has_open_po).toBe(true);
});

test('the operations after a moved one give way', async () => {
  const [from, to] = [-1, 9].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const { blocks } = await fetchGantt(from, to);
  const [first, next] = blocks
    .filter((one) => one.kind !== 'maintenance' && one.status === 'pending')
    .filter((one, _, all) => all.filter((other) => other.po_id === one.po_id).length === 4)
    .sort((a, b) => a.start.localeCompare(b.start));
  const later = new Date(Date.parse(first.start) + 3_600_000).toISOString();
  drop('POST /manufacturing/planning');
  await moveWorkOrder(first.id, later, null);
  const moved = (await fetchGantt(from, to)).blocks;
  expect(moved.find((one) => one.id === first.id)?.start).toBe(later);
  expect(moved.find((one) => one.id === next.id)?.start).toBe(
    new Date(Date.parse(next.start) + 3_600_000).toISOString(),
  );
});

test('a check is decided once, and what fails opens a non-conformance', async () => {
  const check = (await fetchQualityChecks('pending'))[0];
  const measured = {
    measurements: check.measurements.map(({ name, min, max, unit }) => ({ name, min, max, unit, value: '88.5' })),
    ...{ qty: '12', photo_count: 2, note: null },
  };
  drop('POST /manufacturing/quality');
  expect((await saveCheckDraft(check.id, measured)).result).toBe('pending');
  drop('POST /manufacturing/quality');
  const title = 'Çiy qalıb';
  const decided = await decideCheck(check.id, 'fail', measured, { rejected_qty: '4', ncr_title: title });
  expect((await fetchNcrs('open')).filter((one) => one.title === title)).toMatchObject([
    { id: decided.ncr_id, qty_affected: '4', check_id: check.id },
  ]);
  expect(await refusal(decideCheck(check.id, 'pass', measured))).toBe('check_closed');
});

test('spare parts leave their store when the work is finished', async () => {
  const request = (await fetchMaintenance('in_progress'))[0];
  const [{ product_id }] = request.parts;
  const there = () => company.books.stock.qty(product_id, request.parts_location_id!);
  const before = there();
  drop('POST /manufacturing/maintenance');
  expect((await maintenanceAction(request, 'finish')).parts_cost).toBe('14.80');
  expect(there()).toBe(before - 2);
  expect(await refusal(maintenanceAction(request, 'cancel'))).toBe('bad_status');
});

test("goods whose receipt never arrived are not mistaken for a colleague's equal ones", async () => {
  const { id } = company.tables.productionOrders.find((one) => one.id === uuid('production order 9')) as Row;
  const body = {
    ...{ accepted_qty: '2', rejected_qty: '0', scrap_qty: '0', scrap_reason: null },
    ...{ lot_no: null, expiry_date: null, finalize: false },
  };
  company.faults.next({ kind: 'dead', match: 'POST /manufacturing/production-orders' });
  await expect(receiveGoods(id, body)).rejects.toThrow();
  await post(`/manufacturing/production-orders/${id}/receive`, body); // a colleague's
  const again = receiveGoods(id, body);
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Bu sizinkidir?'));
  pressAlert('Xeyr');
  await again;
  expect((await fetchProductionOrder(id)).receipts).toHaveLength(2);
});
