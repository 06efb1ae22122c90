import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ToggleRow } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { dealPreview } from '@/workspaces/crm/dealLines';
import { LinesEditor, type LinesOf } from '@/workspaces/crm/linesEditor';
import type { PricePlan } from '@/workspaces/crm/meta';
import type { SubsLine } from '../contracts';
import { blankLine, lineFromPlan, monthlyOf } from '../terms';

type Props = {
  lines: readonly SubsLine[];
  setLines: (lines: SubsLine[]) => void;
  /** Of the whole contract, in percent. */
  discount: string;
  plans: readonly PricePlan[];
  readOnly?: boolean;
};

/** What a contract bills, and what that comes to in a month. */
export function ContractLinesEditor({ discount, ...editor }: Props) {
  const { t } = useTranslation();
  const of: LinesOf<SubsLine> = {
    texts: 'mobile.subs4',
    add: t('mobile.subs4.add_line'),
    blank: blankLine,
    fromPlan: lineFromPlan,
    priced: (amount, cycle) => joined(money(amount), cycle !== 'once' && codeText('mobile.subs4.cycle.', cycle)),
    planPrice: money,
    unitHint: t('mobile.subs4.l_unit_ph'),
    isBilled: (line) => !!line.billed_until,
    isOff: (line) => !line.active,
    more: (line, set, readOnly) => (
      <>
        <ToggleRow
          title={t('mobile.subs4.l_active')}
          value={line.active}
          onChange={(active) => set({ active })}
          disabled={readOnly}
        />
        <BilledDays of={line} />
      </>
    ),
  };
  return (
    <>
      <LinesEditor {...editor} of={of} amountOf={dealPreview(editor.lines, discount).amt} />
      <Pair bold="both" line="above" label={t('mobile.subs4.mrr')} value={money(monthlyOf(editor.lines, discount))} />
      <Text style={kit.muted}>{t('mobile.subs4.lines_hint')}</Text>
    </>
  );
}

/** When a line is billed next, and until when it is. */
export function BilledDays({
  of: { next_bill_date, billed_until },
}: {
  of: Pick<SubsLine, 'next_bill_date' | 'billed_until'>;
}) {
  const { t } = useTranslation();
  const days = joined(
    next_bill_date && `${t('mobile.subs4.l_next')}: ${fmtDate(next_bill_date)}`,
    billed_until && `${t('mobile.subs4.l_billed')}: ${fmtDate(billed_until)}`,
  );
  return days ? <Text style={kit.muted}>{days}</Text> : null;
}
