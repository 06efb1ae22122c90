import { useTranslation } from 'react-i18next';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { dec, isBadMoney, isBadNumber, sendDec } from '@/ui/numbers';
import { Sending } from '@/ui/working';
import type { EarningsInput, EarningsMonth } from '../earnings';

export type MonthForm = { gross: string; vacation: string; days: string; overtime: string };
export const formOf = (row: EarningsMonth | undefined): MonthForm => ({
  gross: dec(row?.gross_earnings),
  vacation: dec(row?.vacation_eligible_earnings),
  days: dec(row?.days_worked),
  overtime: dec(row?.overtime_pay),
});
export const bodyOf = ({ gross, vacation, days, overtime }: MonthForm): EarningsInput => ({
  gross_earnings: sendDec(gross) ?? '',
  vacation_eligible_earnings: sendDec(vacation),
  days_worked: sendDec(days),
  overtime_pay: sendDec(overtime),
});

/** What an emptied gross means: the month goes, or it was never entered. Other figures alone are no month. */
export function stepOf(form: MonthForm, isThere: boolean): 'save' | 'delete' | 'close' | 'bad' {
  const { gross, vacation, days, overtime } = form;
  if (isBadMoney(gross, vacation, overtime) || isBadNumber(days)) return 'bad';
  if (gross.trim()) return 'save';
  if (isThere) return 'delete';
  return [vacation, days, overtime].some((text) => text.trim()) ? 'bad' : 'close';
}

type Props = {
  visible: boolean;
  title: string;
  form: MonthForm;
  set: (change: Partial<MonthForm>) => void;
  error: string | null;
  busy: boolean;
  onSave: () => unknown;
  onCancel: () => void;
  /** Only hides it: what was typed stays. */
  onClose: () => void;
};

/** The figures of one month, entered by hand. */
export function MonthSheet({ visible, title, form, set, error, busy, onSave, onCancel, onClose }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet
      visible={visible}
      title={title}
      onClose={onClose}
      foot={
        <>
          {error && <ErrorLine text={error} />}
          <Button label={t('common.save')} size="l" busy={busy} onPress={async () => onSave()} />
          <Button label={t('mobile.ui.cancel')} size="l" look="soft" disabled={busy} onPress={onCancel} />
        </>
      }
    >
      <Sending value={busy}>
        <MoneyField label={t('mobile.hr2.w.gross')} value={form.gross} onChange={(gross) => set({ gross })} />
        <MoneyField
          label={t('mobile.hr2.w.vacation_eligible')}
          value={form.vacation}
          onChange={(vacation) => set({ vacation })}
        />
        <DecimalField label={t('mobile.hr2.w.days_worked')} value={form.days} onChange={(days) => set({ days })} />
        <MoneyField
          label={t('mobile.hr2.w.overtime_pay')}
          value={form.overtime}
          onChange={(overtime) => set({ overtime })}
        />
      </Sending>
    </BottomSheet>
  );
}
