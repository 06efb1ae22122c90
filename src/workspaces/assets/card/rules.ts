import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { fmtDate, joined } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type FaEvent, type FixedAsset, WORKING } from '../assets';
import type { FaLists } from '../lists';
import { amt, fmtMonth } from '../texts';

export type CardAction =
  | 'commission'
  | 'label'
  | 'edit'
  | 'transfer'
  | 'modernise'
  | 'pause'
  | 'resume'
  | 'split'
  | 'ic-transfer'
  | 'revalue'
  | 'dispose';

type Rights = { manages: boolean; runs: boolean };

/** What can be done with an asset, in the order in which it is offered. */
export function actionsOn(
  { status, quantity, accounting_standard }: Pick<FixedAsset, 'status' | 'quantity' | 'accounting_standard'>,
  { manages, runs }: Rights,
): CardAction[] {
  const works = WORKING.includes(status);
  const isUsed = status === 'in_use' || status === 'paused';
  const offers: [CardAction, boolean][] = [
    ['commission', manages && (status === 'not_in_use' || status === 'draft')],
    ['label', true],
    ['edit', manages],
    ['transfer', manages && works],
    ['modernise', manages && works],
    ['pause', manages && status === 'in_use'],
    ['resume', manages && status === 'paused'],
    ['split', manages && works && quantity > 1],
    ['ic-transfer', manages && works],
    ['revalue', runs && accounting_standard === 'ifrs' && isUsed],
    ['dispose', runs && works],
  ];
  return offers.flatMap(([action, offered]) => (offered ? [action] : []));
}

const QEPIK = 0.0101;
const isAbout = (a: number, b: number) => Math.abs(a - b) <= QEPIK;

/** What is still to be depreciated when the card begins. */
const start = (asset: FixedAsset) => numberOf(asset.cost) - numberOf(asset.opening_accumulated);

/** How a month's depreciation comes about; the amount alone where it has come about otherwise, as after a modernisation. */
export function monthlyText(asset: FixedAsset): string {
  const { schedule, salvage, useful_life_months: months, monthly } = asset;
  if (schedule.months_count === 0) return '';
  const worked = (start(asset) - numberOf(salvage)) / months;
  const sum = isAbout(worked, numberOf(monthly)) ? `(${amt(start(asset))} − ${amt(salvage)}) ÷ ${months} = ` : '';
  return sum + amt(monthly);
}

/** The same for the whole plan; empty where it is not this difference. */
export const totalText = (asset: FixedAsset): string =>
  isAbout(start(asset) - numberOf(asset.salvage), numberOf(asset.schedule.total))
    ? `= ${amt(start(asset))} − ${amt(asset.salvage)}`
    : '';

const fieldText = (field: string) => codeText('mobile.fa3.field.', field);

/** What an event has changed, in one line; empty for one that says it all by its name. */
export function eventDetail({ type, before, after }: FaEvent, lists: FaLists | null): string {
  const told = (after ?? {}) as Record<string, string | number | null | undefined>;
  switch (type) {
    case 'depreciation':
      return `${fmtMonth(String(told.period ?? ''))}: ${amt(told.amount)}`;
    case 'commissioned':
      return i18n.t('mobile.fa3.ev_commissioned_detail', { start: dateOf(told.depreciation_start) });
    case 'created':
    case 'migrated':
    case 'opening_completed':
      return `${i18n.t('mobile.fa3.cost')}: ${amt(told.cost)}`;
    case 'edited':
      return Object.keys(told).map(fieldText).join(', ');
    case 'modernisation':
    case 'cost_added':
      return joined(
        `+${amt(told.added)} → ${amt(told.cost)}`,
        !!told.monthly && `${i18n.t('mobile.fa3.monthly')}: ${amt(told.monthly)}`,
      );
    case 'resumed':
      return i18n.t('mobile.fa3.ev_resumed_detail', {
        start: dateOf(told.depreciation_start),
        months: told.useful_life_months ?? '',
      });
    case 'transfer':
      return Object.keys(told)
        .map((field) => {
          const nameOf = (id: unknown) =>
            id ? (namesOf(field, lists).find((one) => one.id === id)?.name ?? '?') : '–';
          return `${fieldText(field)}: ${nameOf(before?.[field])} → ${nameOf(told[field])}`;
        })
        .join('; ');
    case 'sold':
    case 'written_off':
    case 'disposal_pending': {
      const gain = numberOf(told.gain_loss);
      return joined(
        String(told.doc_no ?? ''),
        numberOf(told.amount) !== 0 && amt(told.amount),
        told.gain_loss != null && `${i18n.t(gain < 0 ? 'mobile.fa3.loss' : 'mobile.fa3.gain')} ${amt(Math.abs(gain))}`,
      );
    }
    default:
      return '';
  }
}

const dateOf = (day: unknown) => (day ? fmtDate(String(day)) : '');

function namesOf(field: string, lists: FaLists | null): { id: string; name: string }[] {
  if (!lists) return [];
  if (field === 'location_id') return lists.locations;
  if (field === 'responsible_employee_id') return lists.employees;
  return field === 'cost_center_id' ? lists.cost_centers : [];
}
