import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, money } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf, roundMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import type { SupplierAdvance } from '../suppliers';

/** How much of an advance a debt can take. */
const capOf = (advance: SupplierAdvance | undefined, open: number) =>
  advance ? Math.min(roundMoney(numberOf(advance.unapplied_amount)), open) : 0;

type Props = {
  advances: readonly SupplierAdvance[];
  /** What is left of the debt. */
  open: number;
  busy: boolean;
  /** `done` once it is. */
  onApply: (advance: string, amount: number, done: () => void) => Promise<unknown>;
};

/** Pays a debt with money that the supplier has already. */
export function ApplyAdvance({ advances, open, busy, onApply }: Props) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<string | null>(null); // untouched: the first one
  const [typed, setTyped] = useState<string | null>(null); // untouched: as much as can be
  const advance = chosen ? advances.find((one) => one.id === chosen) : advances[0];
  const cap = capOf(advance, open);
  const amount = typed ?? (cap > 0 ? cap.toFixed(2) : '');
  const value = roundMoney(numberOf(amount));
  const pick = (id: string | null) => {
    setChosen(id);
    setTyped(null);
  };
  const apply = () => {
    if (!advance) return;
    setChosen(advance.id); // once a colleague has used it up, no other one takes its place
    return onApply(advance.id, value, () => pick(null));
  };
  return (
    <>
      <SectionLabel>{t('mobile.pur2.payable.apply_advance')}</SectionLabel>
      <Panel>
        <SelectField
          title={t('mobile.pur2.payable.advance_row')}
          captioned
          options={advances.map((one) => ({
            id: one.id,
            label: `${fmtDate(one.created_at)} · ${money(one.unapplied_amount)} (${codeText('accounts.', one.account)})`,
          }))}
          selectedId={advance?.id}
          onSelect={pick}
        />
        <MoneyField
          label={t('mobile.pur2.pay.amount')}
          value={amount}
          onChange={(text) => setTyped(text)}
          comma="keep"
          helper={t('mobile.pur2.payable.advance_cap', { amount: money(cap) })}
          fault={advance && value > cap ? t('mobile.pur2.pay.too_much', { max: money(cap) }) : undefined}
        />
        <Button
          label={t('mobile.pur2.payable.apply_advance')}
          busy={busy}
          disabled={!advance || isBadMoney(amount) || !(value > 0) || value > cap}
          onPress={apply}
        />
      </Panel>
    </>
  );
}
