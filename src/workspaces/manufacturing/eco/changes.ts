import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { NONE } from '@/ui/format';
import { dec, numberOf } from '@/ui/numbers';
import { colors, TINT } from '@/ui/theme';
import { unitText } from '../bom/units';
import type { LineChange, OperationChange } from '../ecos';
import { componentTypeText } from '../texts';

// How the new version of a recipe differs from the old one, in words.

type Value = Amount | null;
const FIELDS = 'mobile.mfg2.pln.compare.field.';
const row = (field: string, old: string, fresh: string) =>
  `${codeText(FIELDS, field)}: ${old || NONE} → ${fresh || NONE}`;

const SHOWN: Record<string, (value: string | null) => string> = {
  uom: unitText,
  issue_method: (value) => (value ? codeText('mobile.mfg2.ord.mat.', value) : ''),
  operation_seq: (value) => value ?? i18n.t('mobile.mfg2.ord.mat.any_operation'),
  unit_cost: (value) => (value === null ? i18n.t('mobile.mfg2.pln.compare.auto_cost') : `${dec(value)} ₼`),
  component_type: (value) => (value ? componentTypeText(value) : ''),
  is_optional: (value) => i18n.t(value === 'true' ? 'common.yes' : 'common.no'),
  cost_included: (value) => i18n.t(value === 'true' ? 'common.yes' : 'common.no'),
  wastage_pct: (value) => (value === null ? '' : `${dec(value)}%`),
  setup_min: dec,
  run_min: dec,
  per_qty: dec,
  operators: dec,
  qty: dec,
};
type Change = { field: string; old: string | null; new: string | null };
const changeRow = ({ field, old, new: fresh }: Change) => {
  const shown = SHOWN[field] ?? ((value) => value ?? '');
  return row(field, shown(old), shown(fresh));
};

export function lineRows({ kind, changes, uom, old_uom, ...line }: LineChange): string[] {
  const qty = (value: Value, unit: string | null) => (value === null ? '' : `${dec(value)} ${unitText(unit)}`.trim());
  const qtyRow = (old: Value, fresh: Value) => row('qty', qty(old, old_uom ?? uom), qty(fresh, uom));
  if (kind !== 'changed' || !changes?.length) return [qtyRow(line.old, line.new)];
  return changes.map((change) => (change.field === 'qty' ? qtyRow(change.old, change.new) : changeRow(change)));
}

/** The operations that are not the same in both versions. */
export const changedOperations = (all: readonly OperationChange[]) =>
  all.filter(
    ({ kind, old_min, new_min, changes }) =>
      dec(old_min) !== dec(new_min) || !!changes?.length || (kind !== null && kind !== 'changed'),
  );

export function operationRows({ old_min, new_min, changes }: OperationChange): string[] {
  const rows = (changes ?? []).map(changeRow);
  if (dec(old_min) === dec(new_min)) return rows;
  const minutes = (value: Value, none: 'added' | 'removed') =>
    value === null ? i18n.t(`mobile.mfg2.pln.compare.kind.${none}`) : dec(value);
  return [row('total_min', minutes(old_min, 'added'), minutes(new_min, 'removed')), ...rows];
}

/** What a unit has cost and costs now; more is red, less is green. */
export function costChange(old: Value, fresh: Value): { text: string; color?: string } {
  const [a, b] = [numberOf(old), numberOf(fresh)];
  const text = `${a.toFixed(4)} → ${b.toFixed(4)} ₼`;
  const more = b - a;
  if (Math.abs(more) < 0.00005) return { text };
  return {
    text: `${text} (${more > 0 ? '+' : ''}${more.toFixed(4)})`,
    color: more > 0 ? colors.danger : TINT.green.fg,
  };
}
