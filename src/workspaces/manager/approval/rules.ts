import { type Claims, hasPerm } from '@/core/session';
import { numberOf, sumMoney, sumQty } from '@/ui/numbers';
import type { PickerOption } from '@/ui/picker';
import type { CustomerRequest } from '@/workspaces/customers/requests';
import type { LineDecision } from '@/workspaces/distribution/approvals';
import type { ConsignmentSettings } from '@/workspaces/distribution/settings';
import type { DamageAction, DepositRow, SettlementDetail, SettlementLine } from '@/workspaces/distribution/settlements';
import type { QueuedLine } from '../approvals';

// ---------------------------------------------------------------- new customers

export const FIELDS = ['name', 'phone', 'contact_person', 'address', 'tax_id', 'district'] as const;
export type RequestForm = Record<(typeof FIELDS)[number], string>;

/** What the office has corrected of a request. */
export function changedFields(request: CustomerRequest, form: RequestForm): Partial<RequestForm> {
  const changed = FIELDS.filter((name) => form[name].trim() !== (request[name] ?? ''));
  return Object.fromEntries(changed.map((name) => [name, form[name].trim()]));
}

// ---------------------------------------------------------------- orders

/** The typed quantities of an order, by line. */
export type Quantities = Readonly<Record<string, string>>;

export const orderedQuantities = (lines: readonly QueuedLine[]): Quantities =>
  Object.fromEntries(lines.map((line) => [line.line_id, String(numberOf(line.qty))]));
export const orderTotal = (lines: readonly QueuedLine[], typed: Quantities) =>
  sumMoney(lines.map((line) => numberOf(typed[line.line_id]) * numberOf(line.unit_price)));
export const isRaised = (line: QueuedLine, typed: Quantities) => numberOf(typed[line.line_id]) > numberOf(line.qty);
/** All lines when one of them has changed; otherwise none, and the order is approved as it is. */
export const linesToSend = (lines: readonly QueuedLine[], typed: Quantities) =>
  lines.some((line) => numberOf(typed[line.line_id]) !== numberOf(line.qty))
    ? lines.map(({ line_id }) => ({ line_id, qty: String(numberOf(typed[line_id])) }))
    : undefined;

// ---------------------------------------------------------------- settlements

/** What becomes of the damaged and lost goods, by line. */
export type Actions = Readonly<Record<string, { damaged: DamageAction; lost: DamageAction | null }>>;

export const actionsOf = (settlement: SettlementDetail): Actions =>
  Object.fromEntries(
    settlement.lines.map((line) => [
      line.id,
      { damaged: line.damaged_action ?? 'write_off', lost: line.shrinkage_action },
    ]),
  );

const damaged = (line: SettlementLine) => numberOf(line.damaged_qty);
const lost = (line: SettlementLine) => numberOf(line.shrinkage_qty);
export const isHarmed = (line: SettlementLine) => damaged(line) > 0 || lost(line) > 0;

const chargedAmount = (line: SettlementLine, actions: Actions) => {
  const action = actions[line.id];
  const qty = sumQty([
    line.sold_qty,
    action?.damaged === 'bill' ? damaged(line) : 0,
    action?.lost === 'bill' ? lost(line) : 0,
  ]);
  return qty * numberOf(line.unit_price);
};
export const waits = (settlement: SettlementDetail) => settlement.status === 'pending_approval';
export const lineAmount = (settlement: SettlementDetail, line: SettlementLine, actions: Actions) =>
  waits(settlement) ? chargedAmount(line, actions) : line.line_total;

/** What the customer pays, now and later. */
export function amountsOf(settlement: SettlementDetail, actions: Actions) {
  const { billed_total, sold_total, paid_now, paid_effective, lines } = settlement;
  const amount = waits(settlement)
    ? sumMoney(lines.map((line) => chargedAmount(line, actions)))
    : numberOf(billed_total ?? sold_total);
  const paid = waits(settlement) ? Math.min(numberOf(paid_now), amount) : numberOf(paid_effective);
  return { amount, paid, rest: Math.max(0, sumMoney([amount, -paid])) };
}

export const decisionsOf = (settlement: SettlementDetail, actions: Actions): LineDecision[] =>
  settlement.lines.filter(isHarmed).map(({ id }) => ({
    id,
    damaged_action: actions[id].damaged,
    shrinkage_action: actions[id].lost ?? undefined,
  }));

/** Until the company's rules are there, everybody with the right counts as an approver. */
export function mayDecide(claims: Claims | null, rules: Pick<ConsignmentSettings, 'approver_ids'> | null): boolean {
  if (!claims || !hasPerm(claims, 'consignment.settlements.approve')) return false;
  const chosen = rules?.approver_ids ?? [];
  return chosen.length === 0 || chosen.includes(claims.sub) || (claims.perms ?? []).includes('*');
}

/** The expeditors who serve the shops, each once, by the name that stands first. */
export function expeditorsIn(shops: readonly DepositRow[]): PickerOption[] {
  const names = new Map<string, string>();
  for (const { expeditor_id: id, expeditor_name: name } of shops) if (id && !names.has(id)) names.set(id, name || '—');
  return [...names].map(([id, label]) => ({ id, label }));
}
