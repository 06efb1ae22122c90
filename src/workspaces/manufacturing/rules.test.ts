import type { PickProduct } from '@/core/catalog';
import { initI18n } from '@/i18n/i18n';
import * as bom from './bom/form';
import { foldable, treeRows } from './bom/structure';
import { unitCode, unitOptions, unitText } from './bom/units';
import type { Bom, BomTreeNode } from './boms';
import { changedOperations, costChange, lineRows, operationRows } from './eco/changes';
import type { LineChange, OperationChange } from './ecos';
import * as routing from './routing/form';
import type { MfgSettings } from './settings';
import { faultOf, toForm, toSettings } from './settingsForm/form';
import * as center from './workCenter/form';
import type { WorkCenter } from './workCenters';

beforeAll(() => initI18n());

const line = (more: Partial<bom.LineForm>): bom.LineForm => ({ ...bom.newLine(), ...more });

describe('a recipe', () => {
  test('its units, however products write them', () => {
    expect(['Ədəd', ' L ', 'kq', 'M²', 'Məcməyi', null].map(unitCode)).toEqual(['pcs', 'l', 'kg', 'm2', 'məcməyi', '']);
    expect(unitOptions('məcməyi').at(-1)).toEqual({ id: 'məcməyi', label: 'məcməyi' });
    expect([unitText('pcs'), unitText('jar'), unitText('məcməyi')]).toEqual(['ədəd', 'banka', 'məcməyi']);
  });

  test('what its materials cost', () => {
    const products = new Map([['nut', { cost_price: '1.25' } as PickProduct]]);
    const lines = [
      line({ qty: '2', unit_cost: '3,5', wastage_pct: '10' }),
      line({ component_product_id: 'nut', qty: '4', is_optional: true }),
      line({ unit_cost: '12', cost_included: false }),
    ];
    const cost = (more: Partial<bom.BomForm>) => bom.materialCost({ ...bom.START, lines, ...more }, products);
    expect(cost({ output_qty: '10' })).toEqual({ batch: 12.7, unit: expect.closeTo(1.27) });
    expect(cost({ output_qty: '0' }).unit).toBeCloseTo(12.7);
    expect(cost({ lines: [line({ component_product_id: 'nut', unit_cost: '0' })] }).batch).toBe(0);
  });

  test('saved again it is what it was, to the last digit, without a line that was added and forgotten', () => {
    const saved = {
      ...{ product_id: 'bun', name: 'Bulka', category: null, bom_type: 'recipe', output_qty: '100.000', uom: 'pcs' },
      ...{ expected_scrap_pct: '2.00', is_default: true, notes: null, effective_from: '2026-01-01' },
      lines: [{ ...line({ qty: '0.0125', uom: 'kg' }), unit_cost: '0.0004', line_no: 7 }],
    } as unknown as Bom;
    const form = bom.toForm(saved);
    const body = bom.toBody({ ...form, lines: [...form.lines, bom.newLine()] }, saved);
    expect(body).toMatchObject({ output_qty: '100', effective_from: '2026-01-01', effective_to: null });
    expect(body.lines).toEqual([expect.objectContaining({ qty: '0.0125', unit_cost: '0.0004', line_no: 1 })]);
    expect(body.lines[0]).not.toHaveProperty('key');
    expect(bom.toBody({ ...form, output_qty: '' }, saved).output_qty).toBe('1');
  });

  test.each<[string, Partial<bom.BomForm>, object | null]>([
    ['no product', { product_id: null }, { key: 'mobile.mfg2.m1.bom.err_no_product' }],
    ['no name', { name: ' ' }, { key: 'mobile.mfg2.m1.bom.err_no_name' }],
    ['no number', { expected_scrap_pct: '1,2,3' }, { key: 'mobile.crm2.bad_number' }],
    ['no quantity', { lines: [line({}), line({ qty: '0' })] }, { key: 'mobile.mfg2.errors.bad_qty', line: 2 }],
    ['no price', { lines: [line({ unit_cost: '1..2' })] }, { key: 'mobile.crm2.bad_number', line: 1 }],
    ['nothing', {}, null],
    ['no cost that a server has reckoned', { lines: [line({ unit_cost: '3.3333333333333335' })] }, null],
  ])('%s stands in its way', (_, more, fault) =>
    expect(bom.faultOf({ ...bom.START, product_id: 'bun', name: 'Bulka', ...more })).toEqual(fault),
  );

  test('the number of an operation', () => expect(['12.7', '-3', 'abc', ' '].map(bom.seqOf)).toEqual([12, 0, 0, null]));

  test('its parts fold away with all that is in them', () => {
    const node = (name: string, children: BomTreeNode[] = []) => ({ name, children }) as BomTreeNode;
    const nodes = [node('box'), node('cake', [node('dough', [node('flour')]), node('nut')])];
    const names = (...folded: string[]) => treeRows(nodes, new Set(folded)).map((row) => row.node.name);
    expect(names()).toEqual(['box', 'cake', 'dough', 'flour', 'nut']);
    expect(names('1.0')).toEqual(['box', 'cake', 'dough', 'nut']);
    expect(foldable(nodes)).toEqual(['1', '1.0']);
    expect(names(...foldable(nodes))).toEqual(['box', 'cake']);
  });
});

describe('how two versions of a recipe differ', () => {
  const change: LineChange = {
    ...{ name: 'Qoz', kind: 'changed', old: '9', new: '8.5', uom: 'g', old_uom: 'kg', changes: [] },
  };
  test.each<[string, Partial<LineChange>, string[]]>([
    ['each quantity in its own unit', {}, ['Miqdar: 9 kq → 8.5 q']],
    ['a new one', { kind: 'added', old: null }, ['Miqdar: — → 8.5 q']],
    [
      'its fields',
      {
        changes: [
          { field: 'unit_cost', old: null, new: '2.5000' },
          { field: 'is_optional', old: 'false', new: 'true' },
          { field: 'operation_seq', old: '10', new: null },
          { field: 'substitute', old: null, new: 'Fındıq' },
          { field: 'colour', old: 'ağ', new: 'sarı' },
        ],
      },
      [
        'Vahidin dəyəri: məhsulun maya dəyəri → 2.5 ₼',
        'İstəyə bağlı: Xeyr → Bəli',
        'Əməliyyat: 10 → İstənilən',
        'Əvəzedici: — → Fındıq',
        'colour: ağ → sarı',
      ],
    ],
  ])('a component: %s', (_, more, rows) => expect(lineRows({ ...change, changes: [], ...more })).toEqual(rows));

  test('operations: only those that have changed', () => {
    const step = (more: Partial<OperationChange>): OperationChange => ({
      seq: 10,
      name: 'Bişirmə',
      kind: 'changed',
      old_min: '60.0',
      new_min: '60',
      changes: [],
      ...more,
    });
    const longer = step({ new_min: '75.5', changes: [{ field: 'operators', old: '1', new: '2' }] });
    const added = step({ kind: 'added', old_min: null });
    expect(changedOperations([step({}), step({ kind: null }), longer, added])).toEqual([longer, added]);
    expect(operationRows(longer)).toEqual(['Cəmi, dəq: 60 → 75.5', 'Operatorlar: 1 → 2']);
    expect(operationRows(added)).toEqual(['Cəmi, dəq: əlavə olunub → 60']);
  });

  test('the cost: dearer, cheaper, and the same', () => {
    const [up, down, same] = [costChange('1.2', '1.25'), costChange(1.25, '1.2'), costChange(null, '0.00001')];
    expect([up.text, down.text]).toEqual(['1.2000 → 1.2500 ₼ (+0.0500)', '1.2500 → 1.2000 ₼ (-0.0500)']);
    expect(up.color).not.toBe(down.color);
    expect(same).toEqual({ text: '0.0000 → 0.0000 ₼' });
  });
});

describe('a routing', () => {
  const start = routing.startOf({ product_id: 'cake', bom_id: null, name: 'Əsas' });
  const [first] = start.operations;

  test('what it takes: slower machines run longer, and only the people count several times', () => {
    const machine = { id: 'oven', efficiency_pct: '80.00', labor_rate: '12', machine_rate: '20' };
    const step = { ...first, work_center_id: 'oven', setup_min: '30', run_min: '5', per_qty: '10', operators: 2 };
    const cost = routing.estimate([step], [machine], '100.000');
    expect(cost).toEqual({ minutes: 92.5, labor: expect.closeTo(37), machine: expect.closeTo(30.83, 2) });
    expect(routing.estimate([{ ...step, per_qty: '' }], [], '')).toEqual({ minutes: 35, labor: 0, machine: 0 });
  });

  test('operations change places, their numbers stay', () => {
    const all = routing.withNewOperation([
      { ...first, name: 'a' },
      { ...first, key: 'b', name: 'b', seq: 25 },
    ]);
    const shown = (key: string, by: -1 | 1) => routing.moved(all, key, by).map(({ seq, name }) => `${seq}${name}`);
    expect(shown('b', -1)).toEqual(['10b', '25a', '35']);
    expect(shown(first.key, -1)).toEqual(['10a', '25b', '35']);
  });

  test('empty times and quantities have their usual value', () => {
    const operations = [
      { ...first, name: ' Bişirmə ', work_center_id: 'oven', setup_min: '', run_min: '1,5', per_qty: '' },
    ];
    expect(routing.faultOf({ ...start, operations })).toBeNull();
    expect(routing.faultOf(start)).toBe('mobile.mfg2.pln.routing.err_ops');
    expect(routing.toBody({ ...start, operations }).operations).toEqual([
      expect.objectContaining({ name: 'Bişirmə', setup_min: '0', run_min: '1.5', per_qty: '1', instructions: null }),
    ]);
  });
});

test('a work centre: what is left empty, limits, and its days', () => {
  const form = {
    ...center.START,
    code: ' MX ',
    name: 'Mikser',
    efficiency_pct: '',
    hours_per_shift: '2,5',
    labor_rate: '',
  };
  expect(center.toBody(form)).toMatchObject({
    code: 'MX',
    efficiency_pct: '100',
    hours_per_shift: '2.5',
    labor_rate: '0',
  });
  expect(center.hoursPerDay({ ...form, shifts_per_day: 2 })).toBe(5);
  expect(['1500', '', '7.9'].map((text) => center.wholeOf(text, 1, 999))).toEqual([999, 1, 7]);
  expect([center.toggledDay('11', 6), center.toggledDay('1111100', 0)]).toEqual(['1100001', '0111100']);
  expect(center.faultOf({ ...form, setup_min: '5 5' })).toBe('mobile.crm2.bad_number');
  expect(center.toForm({ ...form, machine_rate: '4.2050' } as unknown as WorkCenter).machine_rate).toBe('4.205');
});

describe('the settings', () => {
  test.each([
    ['overhead_pct', '1000,5', 'err_overhead_pct'],
    ['overhead_pct', '1000', null],
    ['overhead_per_hour', '-1', 'err_number'],
    ['oee_target_pct', '101', 'err_oee'],
    ['oee_target_pct', 'yüz', 'err_oee'],
    ['oee_target_pct', '', null],
  ])('%s of "%s"', (name, text, fault) => expect(faultOf({ ...toForm({}), [name]: text })).toBe(fault));

  test('what the form does not show goes back as it is now', () => {
    const now = { costing_method: 'lifo', rejected_cost_policy: 'other', wip_account: '205', kept: 1 };
    const sent = toSettings({ ...toForm(now), overhead_pct: '' }, now as unknown as MfgSettings);
    expect(sent).toMatchObject({ costing_method: 'lifo', kept: 1, rejected_cost_policy: 'spread', overhead_pct: '0' });
    expect(sent).toMatchObject({ tablet_pin_required: true, oee_target_pct: '85', fg_account: null });
  });
});
