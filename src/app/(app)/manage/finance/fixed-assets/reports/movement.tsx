import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { textOf } from '@/i18n/i18n';
import { DateField } from '@/ui/dateField';
import { Across } from '@/ui/form';
import { joined } from '@/ui/format';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { faErr } from '@/workspaces/assets/errors';
import { DrillReport } from '@/workspaces/assets/report/drill';
import type { Part } from '@/workspaces/assets/report/slices';
import { fetchFaMovement, type MoveCol, type MovementReport, movementPath } from '@/workspaces/assets/reports';
import { catLabel } from '@/workspaces/assets/texts';

const GROUPS = {
  cost: ['cost_open', 'cost_add', 'cost_disp', 'cost_close'],
  accumulated: ['acc_open', 'acc_add', 'acc_dep', 'acc_disp', 'acc_close'],
  nbv: ['nbv_open', 'nbv_close'],
} as const;
const labelOf = (column: string) => textOf(`mobile.fa3.mv.${column}`);

type Row = MovementReport['total'];
const partOf = (id: string, title: string, row: Row): Part => ({
  id,
  title,
  groups: Object.entries(GROUPS).map(([group, columns]) => ({
    title: textOf(`mobile.fa3.${group}`),
    figures: columns.map((column) => ({ id: column, label: labelOf(column), value: row[column] })),
  })),
  assets: row.assets,
});

/** What came, went and was depreciated in a period, by category. */
export default function MovementScreen() {
  const { t } = useTranslation();
  const today = useToday();
  const [period, setPeriod] = useState({ start: '', end: '' }); // nothing chosen: this year up to today
  const start = period.start || `${today.slice(0, 4)}-01-01`;
  const end = period.end || today;
  const path = movementPath(start, end);
  const answer = useFresh(() => fetchFaMovement(start, end), { question: path, focus: false, errorText: faErr });
  const { rows = [], total, details = [] } = answer.data ?? {};
  return (
    <DrillReport
      hint={t('mobile.fa3.rep_movement_hint')}
      filters={
        <Across>
          <DateField
            sheet
            required
            label={t('mobile.fa3.period_start')}
            value={start}
            onChange={(day) => setPeriod({ ...period, start: day })}
          />
          <DateField
            sheet
            required
            label={t('mobile.fa3.period_end')}
            value={end}
            onChange={(day) => setPeriod({ ...period, end: day })}
          />
        </Across>
      }
      path={path}
      file="esas-vesaitlerin-herekati"
      answer={answer}
      parts={[
        ...rows.map((row) => partOf(row.category_id ?? 'none', joined(row.code, catLabel(row)), row)),
        ...(total && rows.length > 0 ? [partOf('total', t('mobile.fa3.total'), total)] : []),
      ]}
      details={details}
      figuresOf={(asset, column) =>
        [...new Set([column as MoveCol, 'cost_close', 'nbv_close'] as const)].map((one) => ({
          label: labelOf(one),
          value: asset[one],
        }))
      }
    />
  );
}
