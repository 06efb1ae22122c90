import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import { at, day, dec, past, type Row, uuid } from '../kit';
import { newQuote } from './office';
import { LINES, type OrderBook } from './orderBook';
import { type Part, partId } from './parts';

// The company keeps the fridges and scales in its customers' shops running.

const CUSTOMER = 120; // the first one with such equipment
type More = Record<string, any>;
type Task = [title: string, answer_type: string, required?: boolean, answer?: string | boolean];

const CHECK: Task[] = [
  ['Elektriki söndür', 'check', true],
  ['Temperaturu ölç', 'number', true],
  ['Nə dəyişdirildi', 'text'],
  ['İşdən sonra foto', 'photo', true],
];
const TEMPLATES: [name: string, service_type: string | null, tasks: Task[], active?: false][] = [
  ['Soyuducunun təmiri', 'Soyuducu təmiri', CHECK],
  [
    'Tərəzinin yoxlanışı',
    'Tərəzi',
    [
      ['Etalon çəki 1 kq', 'number', true],
      ['Plomb yerindədir', 'check', true],
    ],
  ],
  ['Köhnə qaydada təhvil', null, [['Aktı imzalat', 'check']], false],
];

export function tellService(company: Company, book: OrderBook) {
  const { tables, books } = company;
  const { employees, serviceOrders, serviceRequests, serviceTemplates, locations } = tables;
  const logins = ['technician', 'technician2'].map((key) => company.people.find((person) => person.key === key));
  const technicians = logins.map((person) => employees.find((one) => one.name === person?.name) ?? employees[0]);
  const helper = employees.find((one) => one.active && !technicians.includes(one) && !one.user_id) ?? employees[0];
  for (const [i, person] of logins.entries()) {
    if (person?.company === company.name)
      Object.assign(technicians[i], { user_id: person.id, role_title: person.title });
  }
  const customer = (n: number) => tables.customers[CUSTOMER + n].id;

  const task = (key: string, [title, answer_type, required = false, answer]: Task, i: number): Row => ({
    id: uuid(`${key} task ${i}`),
    ...{ title, answer_type, required, done: answer !== undefined && answer !== false },
    answer_text: answer_type === 'text' && answer ? answer : null,
    answer_number: answer_type === 'number' && answer ? answer : null,
  });
  const material = (part: Part, planned: number, issued = 0, returned = 0, billable = true) => {
    const product = tables.products.find((one) => one.id === partId(part)) as Row;
    return {
      ...{ product_id: product.id, product_name: product.name_az, planned_qty: dec(planned, 3) },
      ...{ issued_qty: dec(issued, 3), returned_qty: dec(returned, 3), billable },
    };
  };
  const time = (who: Row, hours: number, kind = 'work', approved = true, days = 0) => ({
    ...{ employee_id: who.id, employee_name: who.name, hours: dec(hours), kind, approved, work_date: day(days) },
  });
  const expense = (category: string, amount: number, approved = true, billable = true) => ({
    ...{ category, supplier: null, amount: dec(amount), approved, billable },
  });
  const bought = (description: string, supplier: string, qty: number, unit_cost: number, approved = true) => ({
    ...{ product_id: null, product_name: null, description, supplier, qty: dec(qty, 3), unit_cost: dec(unit_cost) },
    ...{ received_to_stock: false, billable: true, approved },
  });

  const order = (n: number, status: string, service_type: string, { tech, tasks, ...more }: More = {}) => {
    const key = `service order ${n}`;
    const children = LINES.filter((name) => more[name]).map((name) => [
      name,
      more[name].map((line: object, i: number) => ({ id: uuid(`${key} ${name} ${i}`), ...line })),
    ]);
    const row = book.add({
      ...{ id: uuid(key), status, service_type, customer_id: customer(n), created_at: past(-n - 1, '09:20') },
      technician_id: tech === undefined ? null : technicians[tech].id,
      assignment_status: tech === undefined ? 'none' : 'accepted',
      ...more,
      ...Object.fromEntries(children),
      tasks: (tasks ?? []).map((one: Task, i: number) => task(key, one, i)),
    });
    // What was taken out before today's stock was counted.
    for (const line of row.materials) {
      const move = {
        product_id: line.product_id,
        location_id: locations[0].id,
        ref_doc_no: row.wo_no,
        ts: row.created_at,
      };
      if (Number(line.issued_qty)) books.stock.tell({ ...move, delta: -line.issued_qty, reason: 'service_issue' });
      if (Number(line.returned_qty)) books.stock.tell({ ...move, delta: +line.returned_qty, reason: 'service_return' });
    }
    return row;
  };
  const on = (days: number, clock?: string) => ({
    planned_date: day(days),
    ...(clock && { planned_start: at(days, clock), expected_hours: '2.00' }),
  });
  const finished = (days: number) => ({ ...on(days), completed_at: past(days, '17:10') });

  // The work of the last weeks, all paid for.
  for (let i = 0; i < 12; i++) {
    const type = ['Soyuducu təmiri', 'Tərəzi', 'Vitrin quraşdırılması'][i % 3];
    const old = order(30 + i, 'closed', type, {
      ...{ ...finished(-50 + i * 4), tech: i % 2, service_fee: dec(25 + (i % 4) * 10) },
      times: [time(technicians[i % 2], 1.5 + (i % 3), 'work', true, -50 + i * 4)],
      materials: i % 3 === 1 ? [] : [material(i % 2 ? 'thermostat' : 'gasket', 1, 1)],
    });
    old.invoiced_amount = old.billable_amount;
  }

  order(13, 'cancelled', 'Kondisioner təmiri', {
    ...on(-6),
    priority: 'low',
    description: 'Müştəri özü təmir etdirib.',
  });
  order(12, 'completed', 'Soyuducu təmiri', {
    ...{ ...finished(-2), tech: 1, pricing_method: 'warranty', materials: [material('thermostat', 1, 1, 0, false)] },
    times: [time(technicians[1], 1.25, 'work', true, -2)],
  });
  const billed = order(11, 'invoiced', 'Vitrin quraşdırılması', {
    ...{ ...finished(-5), tech: 0, pricing_method: 'fixed', service_fee: '180.00', quoted_amount: '180.00' },
    times: [time(technicians[0], 4, 'work', true, -5), time(technicians[0], 1, 'travel', true, -5)],
  });
  book.bill(billed, 180, day(-4));
  order(10, 'billing_ready', 'Soyuducu təmiri', {
    ...{ ...finished(-1), tech: 1, customer_rejected: true, rejection_reason: 'Vitrin yenə də soyutmur.' },
    ...{ service_fee: '30.00', times: [time(technicians[1], 2, 'work', true, -1)] },
  });
  const part = order(9, 'billing_ready', 'Soyuducu təmiri', {
    ...{ ...finished(-3), tech: 0, service_fee: '40.00', priority: 'high' },
    times: [time(technicians[0], 3, 'work', true, -3), time(technicians[0], 1.5, 'overtime', true, -3)],
    materials: [material('compressor', 1, 1), material('freon', 2.4, 2.4)],
  });
  book.bill(part, 120.5, day(-2));
  order(8, 'completed', 'Tərəzi', { ...finished(-1), tech: 1, pricing_method: 'no_charge' });

  order(7, 'draft', 'Anbar soyuducusu', { customer_id: null, description: 'Öz anbarımızın soyuducusu səs salır.' });
  order(6, 'planned', 'Vitrin quraşdırılması', { ...on(2, '11:00'), priority: 'low', pricing_method: 'cost_plus' });
  order(5, 'planned', 'Soyuducu təmiri', {
    ...{ ...on(1, '10:00'), tech: 1, assignment_status: 'rejected', assignment_note: 'Həmin gün Sumqayıtdayam.' },
  });
  order(4, 'assigned', 'Kondisioner təmiri', {
    ...on(-3, '15:00'),
    tech: 0,
    priority: 'high',
    pricing_method: 'callout',
  });
  order(3, 'assigned', 'Tərəzi', { ...on(3), tech: 1, pricing_method: 'fixed', service_fee: '25.00' });
  order(2, 'assigned', 'Soyuducu təmiri', {
    ...{ ...on(0, '15:30'), tech: 0, assignment_status: 'pending', priority: 'urgent' },
    description: 'Süd şöbəsinin vitrini dayanıb, mallar xarab olur.',
    tasks: CHECK,
  });
  order(1, 'in_progress', 'Soyuducu təmiri', {
    ...{ ...on(0, '10:00'), tech: 0, priority: 'high', service_fee: '40.00', quoted_amount: '320.00' },
    ...{ timer_started_at: new Date(Date.now() - 3_725_000).toISOString(), timer_by: technicians[0].id },
    description: 'Vitrin temperaturu saxlamır.',
    tasks: [
      ['Elektriki söndür', 'check', true, true],
      ['Temperaturu ölç', 'number', true, '3.5'],
      ['Nə dəyişdirildi', 'text'],
      ['İşdən sonra foto', 'photo', true],
    ],
    materials: [material('compressor', 1, 1), material('freon', 5, 3, 1), material('gasket', 2)],
    times: [time(technicians[0], 0.5, 'travel'), time(helper, 1.5, 'work', false)],
    expenses: [expense('Parkovka', 3, false), expense('Yanacaq', 12, true, false)],
    purchases: [bought('Mis boru 6 mm', 'Nəsimi Soyuducu', 3, 7.5, false)],
    assistants: [{ employee_id: helper.id, employee_name: helper.name }],
    attachments: [
      { ...exampleFile('service photo', 'kompressor'), kind: 'photo' },
      { ...exampleFile('service receipt', 'boru-ceki'), kind: 'receipt' },
    ].map(({ filename: file_name, uploaded_at: created_at, data: _, ...file }) => ({
      ...{ ...file, file_name, created_at, size_bytes: 284_310 },
    })),
  });

  // ---------------------------------------------------------------- before an order

  const statuses = ['new', 'new', 'assigned', 'in_progress', 'resolved', 'closed', 'cancelled'];
  for (const [i, status] of statuses.entries()) {
    const known = i === 1 ? null : tables.customers[CUSTOMER + 14 + i];
    const made = ['assigned', 'in_progress', 'resolved'].includes(status) ? serviceOrders[i] : null;
    serviceRequests.push({
      id: uuid(`service request ${i}`),
      ...{ req_no: `XS-${1040 - i}`, status, created_at: past(-i, '09:45'), work_order_id: made?.id ?? null },
      ...{ customer_id: known?.id ?? null, customer_name: known?.name ?? null, phone: known?.phone ?? '+994502345678' },
      ...{ contact_name: i % 2 ? 'Samir Kərimov' : null, address: known?.address ?? 'Həsən Əliyev küç. 12' },
      ...{ service_type: ['Soyuducu təmiri', 'Tərəzi', 'Kondisioner təmiri'][i % 3] },
      ...{ description: i % 2 ? null : 'Vitrin soyutmur, içində su yığılır.' },
      ...{ priority: ['urgent', 'normal', 'high', 'low'][i % 4], requested_date: i % 3 ? null : day(1 - i) },
    });
  }
  const line = (kind: string, description: string, qty: number, price: number) => ({
    ...{ kind, description, qty: dec(qty, 3), unit_price: dec(price) },
  });
  for (const [i, status] of ['expired', 'converted', 'rejected', 'approved', 'sent', 'draft'].entries()) {
    newQuote(tables, book, {
      id: uuid(`service quotation ${i}`),
      ...{ status, customer_id: customer(20 + i), created_at: past(i * 3 - 17, '14:30') },
      valid_until: status === 'expired' ? day(-3) : day(9 + i),
      ...{ service_type: i % 2 ? 'Vitrin quraşdırılması' : 'Soyuducu təmiri', request_id: null },
      ...{ pricing_method: i % 2 ? 'fixed' : 'time_material', work_order_id: i === 1 ? serviceOrders[2].id : null },
      ...{ travel_fee: i % 3 ? 0 : 15, discount_amount: i === 4 ? 20 : 0, tax_amount: i === 5 ? 43.2 : 0 },
      description: i === 5 ? 'İki vitrin, köhnəsini aparmaqla.' : null,
      lines: [
        line('service', 'Diaqnostika', 1, 30),
        line('labor', 'Quraşdırma', 3.5 + i, 25),
        ...(i % 2 ? [line('material', 'Kompressor 1/3 a.g.', 1, 215)] : []),
      ],
    });
  }
  for (const [name, service_type, tasks, active = true] of TEMPLATES) {
    serviceTemplates.push({
      ...{ id: uuid(`service checklist ${name}`), name, service_type, active },
      items: tasks.map(([title, answer_type, required = false], sort_order) => ({
        ...{ title, answer_type, required, sort_order },
      })),
    });
  }
}
