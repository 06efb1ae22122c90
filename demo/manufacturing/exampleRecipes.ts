/*
 * Fills a company with example production data: work centres, stop and scrap reasons, recipes,
 * routings and change orders. The constant tables hold what differs from row to row, and small
 * builders lay defaults first and the extra object last, so the extras win. tellRecipes then
 * writes to the tables in an order that matters: products must already be there when recipes are
 * built, and recipes before the changes made from them. Rows refer to each other through uuid of a
 * fixed text, so both sides have to spell that text alike.
 */
import type { Company } from '../company';
import { at, day, type Row, uuid } from '../kit';
import { newVersion, openStages } from './ecos';
import { type Made, madeId } from './goods';

/**
 * Later spreads override earlier ones, so `more` has to stay last: MIX-1 gets efficiency_pct
 * '80.00' in place of '100.00' but keeps labor_rate '6.50'.
 */
const center = (key: string, name: string, kind: string, more: object = {}): Row => ({
  id: uuid(`work center ${key}`),
  ...{ code: key, name, kind, capacity: 1, active: true, alternative_id: null },
  ...{ shifts_per_day: 1, hours_per_shift: '8.00', shift_start_hour: 8, working_days: '1111110' },
  ...{ efficiency_pct: '100.00', oee_target_pct: '85.00', machine_rate: '0.00', labor_rate: '6.50' },
  ...{ setup_min: '0.00', cleanup_min: '0.00', operators: null, location_note: 'Sex, 1-ci mərtəbə', notes: null },
  ...more,
});
/**
 * SOBA-1 names SOBA-0 as its alternative before that row appears, which works because the id is
 * computed from the key and not looked up. The inactive SOBA-0 must stay in the list, as a routing
 * below points to it too.
 */
const CENTERS = [
  center('MIX-1', 'Xəmir mikseri', 'machine', { machine_rate: '4.20', efficiency_pct: '80.00', cleanup_min: '20.00' }),
  center('SOBA-1', 'Soba xətti', 'line', {
    ...{
      machine_rate: '18.00',
      shifts_per_day: 2,
      alternative_id: uuid('work center SOBA-0'),
      oee_target_pct: '90.00',
    },
    operators: 'Əli, Samirə',
  }),
  center('MASA-1', 'Bəzək masası', 'manual', { labor_rate: '7.25' }),
  center('QAB-1', 'Qablaşdırma xətti', 'line', { capacity: 2, machine_rate: '5.00', working_days: '1111100' }),
  center('SOBA-0', 'Köhnə soba', 'machine', { machine_rate: '12.00', active: false, notes: 'Ehtiyat üçün saxlanılır' }),
];
/**
 * Has to build the same text as the id in center, since a step is tied to its work centre by this
 * value alone. An unknown key still gives an id, but one that belongs to none of the centres
 * above.
 */
export const centerId = (key: string) => uuid(`work center ${key}`);

/**
 * The Russian and English names may be null, as for 'Qaz', so whoever shows a reason needs the
 * Azerbaijani name to fall back on.
 */
const REASONS: [code: string, az: string, ru: string | null, en: string | null, planned?: boolean][] = [
  ['breakdown', 'Nasazlıq', 'Поломка', 'Breakdown'],
  ['no_material', 'Material yoxdur', 'Нет материала', 'No material'],
  ['changeover', 'Yenidən sazlama', 'Переналадка', 'Changeover', true],
  ['cleaning', 'Təmizlik', 'Уборка', 'Cleaning', true],
  ['no_operator', 'Operator yoxdur', 'Нет оператора', 'No operator'],
  ['quality', 'Keyfiyyət problemi', 'Проблема качества', 'Quality problem'],
  ['power', 'İşıq kəsilib', 'Нет электричества', 'Power cut'],
  ['maintenance', 'Texniki xidmət', 'Обслуживание', 'Maintenance', true],
  ['Qaz', 'Qaz təzyiqi zəifdir', null, null],
  ['old', 'Köhnə səbəb', null, null],
];
const SCRAP: typeof REASONS = [
  ['burnt', 'Yanıb', 'Подгорело', 'Burnt'],
  ['broken', 'Qırılıb', 'Сломано', 'Broken'],
  ['weight', 'Çəkisi düz deyil', 'Неверный вес', 'Wrong weight'],
];
/**
 * The kind is part of the id, so one code used for both downtime and scrap would still give two
 * distinct rows. A tuple without a fifth value counts as unplanned.
 */
const reasons = (kind: string, all: typeof REASONS) =>
  all.map(([code, name_az, name_ru, name_en, planned = false]) => ({
    id: uuid(`${kind} reason ${code}`),
    ...{ kind, code, name_az, name_ru, name_en, planned, active: code !== 'old' },
  }));

/**
 * The union with string accepts any text, so the compiler does not catch a misspelt product key;
 * it would end up as a flat cost.
 */
type Part = [component: Made | string, qty: string, uom: string, more?: object];
/** A part that is no product is a flat cost, called by its name. */
const line =
  (products: Row[]) =>
  ([part, qty, uom, more]: Part, i: number): Row => {
    // This lookup decides what sort of line comes out: 'flour' finds its product, while 'Bişirmə'
    // finds none and becomes labor with its name in notes. Without the goods in the table
    // beforehand, flour would turn into labor as well.
    const product = products.find((one) => one.id === madeId(part as Made));
    // These are the parts that have a recipe of their own in RECIPES. Another one used as a part
    // must be added here, or its line is marked raw_material.
    const hasRecipe = ['dough', 'syrup', 'paxlava', 'sekerbura'].includes(part);
    // `more` comes last so that it can correct the derived values: 'Məcməyi icarəsi' finds no
    // product and would be labor, but its extras make it overhead.
    return {
      line_no: i + 1,
      component_product_id: product?.id ?? null,
      component_type: !product ? 'labor' : hasRecipe ? 'semi_finished' : part === 'box' ? 'packaging' : 'raw_material',
      ...{ qty, uom, wastage_pct: '0.00', unit_cost: null, is_optional: false, cost_included: true },
      ...{ issue_location_id: null, notes: product ? null : part, substitute_product_id: null },
      ...{ issue_method: 'manual', operation_seq: null, ...more },
    } as unknown as Row;
  };

type Recipe = [product: Made, name: string, output: string, uom: string, status: string, parts: Part[], more?: object];
/**
 * The position in this list is the identity of a recipe: index 2 becomes 'bom 2' with the number
 * RS-1003. The routings and changes below rely on indexes 0, 1, 2, 4 and 9, so new recipes belong
 * at the end. One recipe per product keeps is_default true, and its alternatives set it to false.
 */
const RECIPES: Recipe[] = [
  [
    'dough',
    'Kərəli xəmir',
    '20.000',
    'kg',
    'active',
    [
      ['flour', '12.5000', 'kg', { wastage_pct: '1.50' }],
      ['butter', '5.2000', 'kg'],
      ['sugar', '1.8000', 'kg', { substitute_product_id: null, is_optional: true }],
      ['yeast', '0.0125', 'kg'],
    ],
    { bom_type: 'semi_finished' },
  ],
  [
    'syrup',
    'Zəfəran şərbəti',
    '10.000',
    'l',
    'active',
    [
      ['sugar', '6.4000', 'kg'],
      ['saffron', '2.5000', 'g'],
    ],
    { bom_type: 'semi_finished' },
  ],
  [
    'paxlava',
    'Bakı paxlavası',
    '30.000',
    'pcs',
    'active',
    [
      ['dough', '12.0000', 'kg', { operation_seq: 10 }],
      ['walnut', '9.0000', 'kg', { wastage_pct: '3.00', operation_seq: 10 }],
      ['syrup', '6.0000', 'l', { operation_seq: 30 }],
      ['box', '30.0000', 'pcs', { issue_method: 'backflush', operation_seq: 40 }],
      ['Zəfəranla bəzək işi', '1.0000', 'pcs', { unit_cost: '14.0000', cost_included: false }],
    ],
    { category: 'Novruz' },
  ],
  [
    'sekerbura',
    'Qozlu şəkərbura',
    '40.000',
    'pcs',
    'active',
    [
      ['dough', '9.0000', 'kg'],
      ['walnut', '6.5000', 'kg'],
      ['sugar', '3.0000', 'kg'],
      ['box', '40.0000', 'pcs'],
      ['Məcməyi icarəsi', '2.0000', 'məcməyi', { component_type: 'overhead', unit_cost: '3.5000' }],
    ],
  ],
  [
    'gift',
    'Novruz xonçası',
    '1.000',
    'pcs',
    'active',
    [
      ['paxlava', '1.0000', 'pcs'],
      ['sekerbura', '2.0000', 'pcs'],
      ['basket', '1.0000', 'pcs'],
    ],
    { bom_type: 'assembly', category: 'Novruz' },
  ],
  [
    'bun',
    'Kərəli bulka',
    '100.000',
    'pcs',
    'draft',
    [
      ['dough', '8.0000', 'kg'],
      ['Bişirmə', '1.0000', 'pcs', { unit_cost: '6.0000' }],
    ],
  ],
  ['bun', 'Bulka, marqarinlə', '100.000', 'pcs', 'rejected', [['flour', '7.0000', 'kg']], { is_default: false }],
  ['bun', 'Bulka, iri', '60.000', 'pcs', 'pending', [['dough', '9.0000', 'kg']], { is_default: false }],
  ['sekerbura', 'Fındıqlı şəkərbura', '40.000', 'pcs', 'approved', [['dough', '9.0000', 'kg']], { is_default: false }],
  ['paxlava', 'Paxlava, köhnə qayda', '30.000', 'pcs', 'archived', [['dough', '13.0000', 'kg']], { is_default: false }],
];

type Step = [seq: number, name: string, center: string, setup: string, run: string, per: string, more?: object];
/**
 * The extras override the single operator, as the 2 for stacking the layers of paxlava does.
 */
const step = ([seq, name, center, setup_min, run_min, per_qty, more]: Step): Row =>
  ({
    ...{ seq, name, work_center_id: centerId(center), setup_min, run_min, per_qty },
    ...{ operators: 1, instructions: null, doc_url: null, quality_point_id: null, ...more },
  }) as unknown as Row;
/**
 * The numbers 10, 30 and 40 are the operation_seq values on the paxlava recipe's lines, which say
 * at which step a part is used: dough and walnut at 10, syrup at 30, box at 40. Renumber both
 * together.
 */
const PAXLAVA: Step[] = [
  [10, 'Qatların yığılması', 'MASA-1', '10.00', '60.00', '10.000', { operators: 2 }],
  [20, 'Bişirmə', 'SOBA-1', '30.00', '45.00', '15.000', { quality_point_id: uuid('quality point 2') }],
  [
    30,
    'Şərbətin tökülməsi',
    'MASA-1',
    '5.00',
    '2.00',
    '1.000',
    { instructions: 'Şərbət ilıq, paxlava isti olmalıdır.' },
  ],
  [40, 'Qablaşdırma', 'QAB-1', '10.00', '1.50', '1.000'],
];

/** Recipes three levels deep with their routings and work centres, and orders to change them in every state. */
export function tellRecipes({ tables, people }: Company) {
  const { products, boms, routings } = tables;
  // The centres are built once when the module loads, so each call takes a deep copy; otherwise a
  // change to a table row would show up in the next company filled. The reasons need no copy, as
  // they are built anew on each call.
  tables.workCenters.push(...structuredClone(CENTERS));
  tables.downtimeReasons.push(...reasons('downtime', REASONS), ...reasons('scrap', SCRAP));
  // The index also sets the age: created_at runs from -90 for the first recipe to -81 for the
  // tenth.
  for (const [i, [product, name, output_qty, uom, status, parts, more]] of RECIPES.entries()) {
    boms.push({
      id: uuid(`bom ${i}`),
      bom_no: `RS-${1001 + i}`,
      ...{ version: 1, product_id: madeId(product), name, category: null, bom_type: 'recipe' },
      ...{ output_qty, uom, expected_scrap_pct: '2.00', is_default: true },
      ...{ effective_from: null, effective_to: null, notes: null, status, created_at: at(-90 + i) },
      lines: parts.map(line(products)),
      ...more,
    });
  }
  // The id comes from the name alone, so two routings must not share a name, even for different
  // products.
  const routing = (product: Made, name: string, steps: Step[], more: object = {}): Row => ({
    id: uuid(`routing ${name}`),
    ...{ product_id: madeId(product), bom_id: null, name, is_default: true, active: true, notes: null },
    operations: steps.map(step),
    ...more,
  });
  // Only the paxlava routing is tied to one recipe; the others keep bom_id null and name just the
  // product. Şəkərbura has two routings, and the one on the old oven is neither default nor
  // active.
  routings.push(
    routing('paxlava', 'Paxlava marşrutu', PAXLAVA, { bom_id: uuid('bom 2') }),
    routing('dough', 'Xəmir marşrutu', [[10, 'Yoğurma', 'MIX-1', '15.00', '25.00', '20.000']]),
    routing('sekerbura', 'Şəkərbura marşrutu', [
      [10, 'Naxışlama', 'MASA-1', '10.00', '90.00', '20.000', { operators: 3 }],
      [20, 'Bişirmə', 'SOBA-1', '30.00', '30.00', '20.000'],
    ]),
    routing('sekerbura', 'Köhnə soba ilə', [[10, 'Bişirmə', 'SOBA-0', '40.00', '50.00', '20.000']], {
      ...{ is_default: false, active: false },
    }),
  );

  const who = (key: string) => people.find((one) => one.key === key) as Company['people'][number];
  // The names on the left follow the order of the keys. All three people must exist, because their
  // name and id are read below without a check.
  const [planner, inspector, head] = ['planner', 'inspector', 'production-head'].map(who);
  const decided = (by: typeof planner, stage: string, decision = 'approved') => ({
    ...{ stage, decision, by: by.name, by_id: by.id, at: at(-1, '15:20'), override_reason: null },
  });
  // Takes the second of the open stages, to stand behind a quality stage that has already been
  // decided.
  const [waiting] = openStages().slice(1);
  // Gives the new version back so that the caller can edit its lines or status. A larger n means
  // an older order: 1 gives DS-1009 created at -3, and 5 gives DS-1005 created at -7.
  const change = (n: number, bom: number, title: string, status: string, more: object = {}) => {
    // The version has to come first, because the change order stores its id as new_bom_id. The
    // recipe is looked up in the table, so the loop above must have run.
    const next = newVersion(tables, boms.find((one) => one.id === uuid(`bom ${bom}`)) as Row, uuid(`bom ${bom} v${n}`));
    tables.ecos.push({
      id: uuid(`eco ${n}`),
      eco_no: `DS-${1010 - n}`,
      ...{ bom_id: uuid(`bom ${bom}`), new_bom_id: next.id, title, status, reason: null, effective_date: null },
      ...{ requested_by_name: planner.name, created_by: planner.id, created_at: at(-2 - n, '11:10') },
      ...{ approvals: openStages(), applied_at: null, ...more },
    });
    return next;
  };
  const lighter = change(1, 2, 'Qozun miqdarını azaltmaq', 'pending', {
    reason: 'Qozun qiyməti artıb, dad komissiyası 8,5 kq-ı bəyəndi.',
    approvals: [decided(inspector, 'quality'), waiting],
  });
  // Index 1 is the walnut line, so 9.0000 kg becomes the 8.5000 kg that the reason speaks of.
  Object.assign(lighter.lines[1], { qty: '8.5000', wastage_pct: '2.00' });
  lighter.lines.push({
    ...lighter.lines[3],
    line_no: 6,
    component_product_id: madeId('saffron'),
    qty: '1.5000',
    uom: 'g',
  });
  // Without extras the approvals stay as openStages gives them, so nobody has decided on this
  // draft yet.
  change(2, 0, 'Duzun əlavə edilməsi', 'draft');
  change(3, 1, 'Şərbətdə az şəkər', 'approved', {
    effective_date: day(12),
    approvals: [decided(inspector, 'quality'), decided(head, 'manager')],
  }).lines[0].qty = '5.8000';
  // The refusal at the quality stage leaves the second stage waiting, and the new version takes
  // the same status as its order.
  change(4, 4, 'Xonçada üçüncü şəkərbura', 'rejected', {
    approvals: [decided(inspector, 'quality', 'rejected'), waiting],
  }).status = 'rejected';
  const applied = change(5, 9, 'Xəmirin miqdarı', 'applied', {
    ...{ applied_at: at(-30), approvals: [decided(inspector, 'quality'), decided(head, 'manager')] },
  });
  // Recipe 9 is itself archived, and the version made from it is put away likewise.
  applied.status = 'archived';
}
