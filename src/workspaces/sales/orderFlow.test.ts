import { deliveryKey, flowKey, flowTone, payTone, railOf, saleTone, stepAt, stepTime } from './orderFlow';

const CREATED = '2026-03-02T06:00:00Z';
const SENT = '2026-03-02T07:00:00Z';
const order = { created_at: CREATED, status: 'submitted', step_times: { submitted: SENT } };

test.each([
  [{ status: 'submitted', display_status: 'approval' }, 'so.v11.flow_approval', 'orange'],
  [{ status: 'submitted' }, 'so.v11.flow_submitted', 'purple'],
  [{ status: 'completed', display_status: 'given' }, 'so.v11.flow_given', 'green'],
  [{ status: 'expeditor_received', display_status: 'on_the_way' }, 'so.v11.flow_on_the_way', 'blue'],
])('%j reads %s in %s', (shown, key, tone) => {
  expect([flowKey(shown), flowTone(shown)]).toEqual([key, tone]);
});

const READY = { ready: SENT };
test.each([
  ['new', order.step_times, CREATED, SENT],
  ['sent', {}, CREATED, CREATED],
  ['draft', order.step_times, CREATED, CREATED],
  ['sent', { create: SENT }, CREATED, SENT],
  ['picking', READY, SENT, null],
  ['accepted', { accepted: SENT }, null, SENT],
  ['delivered', { completed: SENT }, SENT, SENT],
  ['paid', { completed: SENT }, null, null],
])('the step "%s" with %j: the agent reads %s, the office %s', (step, step_times, field, office) => {
  const one = { created_at: CREATED, step_times };
  expect([stepTime(one, step), stepAt(one, step)]).toEqual([field, office]);
});

const STEPS = ['draft', 'approval', 'picking', 'done'];
test.each([
  ['on its way', { status: 'confirmed', step_index: 2 }, 'done done now ahead'],
  ['completed', { status: 'completed', step_index: 3 }, 'done done done done'],
  ['at its last step', { status: 'ready', step_index: 3 }, 'done done done now'],
  [
    'waiting to be fetched',
    { status: 'ready', display_status: 'pickup_waiting', step_index: 2 },
    'done done done ahead',
  ],
  ['cancelled', { status: 'cancelled', step_index: -1 }, 'done done'],
])('the rail of an order that is %s', (_, where, states) => {
  const rail = railOf({ ...order, steps: STEPS, ...where });
  expect(rail.map((step) => step.state).join(' ')).toBe(states);
});

test('a cancelled order shows when it reached the steps that it did', () => {
  const steps = ['new', 'sent', 'approval', 'confirmed', 'done'];
  expect(railOf({ ...order, status: 'cancelled', step_index: -1, steps })).toEqual([
    { step: 'new', state: 'done', at: SENT },
    { step: 'sent', state: 'done', at: SENT },
    { step: 'approval', state: 'done', at: SENT },
  ]);
  expect(railOf({ status: 'cancelled', step_index: -1, steps })).toEqual([]);
});

test('how an order is delivered, and the colours of sales', () => {
  expect(deliveryKey({ source: 'expeditor', delivery_method: 'courier' })).toBe('mobile.sales2.et_pre_order');
  expect(deliveryKey({ source: 'portal', delivery_method: 'courier' })).toBe('mobile.sales2.dm_courier');
  expect(deliveryKey({ source: 'office' })).toBeNull();
  expect(['credit_unpaid', 'void', 'fully_returned'].map(saleTone)).toEqual(['grey', 'red', 'blue']);
  expect(['m10', 'card', 'mixed'].map(payTone)).toEqual(['grey', 'orange', 'purple']);
});
