/*
 * Keeps one in-memory row of consignment rules and serves it to be read and changed. The row is
 * shared through `tables.consignmentSettings` and changed in place, so other code reading that
 * table sees new values at once. Both routes answer with the rules plus the people who may approve
 * counts and the expeditors.
 */
import type { Company } from '../company';
import { body, may, need, type Row, refuse } from '../kit';

/**
 * The keys are also the list of what the PUT route accepts.
 */
const RULES = {
  count_approval: true,
  approver_ids: [],
  damaged_default: 'write_off',
  lost_default: 'bill',
  auto_refill: true,
  refill_locked: false,
  exp_pay_paid_only: true,
  pay_approval: true,
  pay_approval_min: '300',
  pay_exempt_ids: [],
  pay_signature_required: false,
};

/** The company's rules for goods in the customers' shops: the one row of `tables.consignmentSettings`. */
export function distributionRules({ app, tables, people: all, name: company }: Company) {
  const people = all.filter((person) => person.company === company);
  const rules: Row = { id: 'consignment', ...RULES };
  tables.consignmentSettings = [rules];
  const named = (rows: typeof people) => rows.map(({ id, name }) => ({ id, name }));
  const show = () => ({
    ...rules,
    candidates: named(people.filter((person) => may(person, 'consignment.settlements.approve'))),
    expeditors: named(people.filter((person) => person.role === 'expeditor')),
  });
  app.get('/consignment/settings', (c) => {
    need(c, 'admin.settings', 'consignment.view', 'consignment.settlements.approve');
    return c.json(show());
  });
  app.put('/consignment/settings', async (c) => {
    need(c, 'admin.settings');
    const sent = await body(c);
    // The negated comparison also refuses text such as "abc", which becomes NaN; a missing amount
    // passes as 0.
    if (!(Number(sent.pay_approval_min ?? 0) >= 0)) refuse(422, 'invalid_amount', 'Məbləğ səhvdir.');
    // Names not in RULES, `id` among them, are ignored, and rules not sent keep their values.
    for (const name of Object.keys(RULES)) if (name in sent) rules[name] = sent[name];
    return c.json(show());
  });
}
