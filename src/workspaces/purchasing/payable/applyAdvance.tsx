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
export const capOf = (advance: SupplierAdvance | undefined, open: number) =>
  advance ? Math.min(roundMoney(numberOf(advance.unapplied_amount)), open) : 0;
const typed = (cap: number) => (cap > 0 ? cap.toFixed(2) : '');

type Props = {
  advances: readonly SupplierAdvance[];
  /** What is left of the debt. */
  open: number;
  busy: boolean;
  onApply: (advance: string, amount: number) => Promise<unknown>;
};

/** Pays a debt with money that the supplier has already. */
export function ApplyAdvance({ advances, open, busy, onApply }: Props) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<string | undefined>(advances[0]?.id);
  const [amount, setAmount] = useState<string>(typed(capOf(advances[0], open)));
  const advance = advances.find((one) => one.id === chosen);
  const cap = capOf(advance, open);
  const value = roundMoney(numberOf(amount));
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
          selectedId={chosen}
          onSelect={(id) => {
            setChosen(id ?? undefined);
            setAmount(
              typed(
                capOf(
                  advances.find((one) => one.id === id),
                  open,
                ),
              ),
            );
          }}
        />
        <MoneyField
          label={t('mobile.pur2.pay.amount')}
          value={amount}
          onChange={setAmount}
          comma="keep"
          helper={t('mobile.pur2.payable.advance_cap', { amount: money(cap) })}
        />
        <Button
          label={t('mobile.pur2.payable.apply_advance')}
          busy={busy}
          disabled={!advance || isBadMoney(amount) || !(value > 0) || value > cap}
          onPress={() => onApply(advance?.id ?? '', value)}
        />
      </Panel>
    </>
  );
}
