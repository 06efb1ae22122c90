import { useTranslation } from 'react-i18next';
import { blankLine, dealPreview, lineFromPlan } from '../dealLines';
import { LinesEditor, type LinesOf } from '../linesEditor';
import type { PricePlan } from '../meta';
import { perCycle } from '../plans';
import type { DealLine } from '../records';
import { DealTotals } from './totals';

type Props = {
  lines: readonly DealLine[];
  setLines: (lines: DealLine[]) => void;
  /** Of the whole deal, in percent. */
  discount: string;
  plans: readonly PricePlan[];
  readOnly?: boolean;
};

/** What a deal sells, with what it will bring. */
export function DealLinesEditor({ discount, ...editor }: Props) {
  const { t } = useTranslation();
  const of: LinesOf<DealLine> = {
    texts: 'crm.deal',
    add: t('crm.deal.custom'),
    blank: blankLine,
    fromPlan: lineFromPlan,
    priced: perCycle,
  };
  const { mrr, once, fy, amt } = dealPreview(editor.lines, discount);
  return (
    <>
      <LinesEditor {...editor} of={of} amountOf={amt} />
      <DealTotals month={mrr} once={once} year={fy} />
    </>
  );
}
