import { useTranslation } from 'react-i18next';
import { fetchEmployees } from '@/core/company/employees';
import { fetchMoneyNodes } from '@/core/company/moneyPlaces';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { ChoiceChips, FormSection } from '@/ui/form';
import { ListField, orNone } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { withOwn } from '@/ui/picker';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { EXPENSE_METHODS } from '../expenses';
import { SupplierField } from '../supplierField';
import { type FormProps, netOf } from './form';

const ONCE = { focus: false };
const fetchPayers = orNone(fetchEmployees);

/** Who has paid it from what, or whom it is owed to. */
export function HowPaid({ form, set, draft }: FormProps) {
  const { t } = useTranslation();
  const now = useToday();
  const day = form.date || now;
  const { method } = form;
  const [places, employees] = [useFresh(fetchMoneyNodes, ONCE), useFresh(fetchPayers, ONCE)];
  const advances = method === 'accountable' || !!employees.error || !!employees.data?.length;
  const fitting = (places.data ?? []).filter(({ kind, active }) => active && (kind === 'bank') === (method === 'bank'));
  const placeOptions = withOwn(
    fitting.map(({ id, name }) => ({ id, label: name })),
    form.place,
    draft?.cash_location_name,
  );
  return (
    <FormSection icon="wallet-outline" title={t('mobile.expense.how_paid')}>
      <ChoiceChips
        options={EXPENSE_METHODS.filter((one) => one !== 'accountable' || advances)}
        selected={method}
        onSelect={(chosen) => chosen !== method && set({ method: chosen, place: null })}
        labelOf={(one) => t(`mobile.fin2.exp.method_${one}`)}
      />
      {(method === 'cash' || method === 'bank') && (
        <ListField
          key={method}
          list={places}
          title={t(`mobile.expense.from_${method}`)}
          captioned
          required
          icon={method === 'bank' ? 'bank-outline' : 'cash-register'}
          options={placeOptions}
          selectedId={form.place ?? undefined}
          onSelect={(place) => set({ place })}
          placeholder={t(places.data && placeOptions.length === 0 ? 'mobile.expense.no_desks' : 'mobile.expense.pick')}
        />
      )}
      {method === 'accountable' && (
        <ListField
          list={employees}
          title={t('mobile.expense.who_paid')}
          captioned
          required
          icon="account-outline"
          options={withOwn(
            (employees.data ?? []).map(({ id, name, phone }) => ({ id, label: name || phone || '—' })),
            form.employee,
            draft?.employee_name,
          )}
          selectedId={form.employee ?? undefined}
          onSelect={(employee) => set({ employee })}
          placeholder={t('mobile.expense.pick')}
        />
      )}
      <SupplierField
        title={t('mobile.expense.pay_to')}
        required={method === 'ap'}
        none={method === 'ap' ? undefined : t('mobile.expense.no_supplier')}
        placeholder={t('mobile.expense.pick')}
        value={form.supplier}
        onChange={(supplier) => set(supplier?.id === form.supplier?.id ? { supplier } : { supplier, contract: null })}
      />
      {method === 'ap' && !form.supplier && netOf(form) > 0 && (
        <Notice tone="orange" text={t('mobile.fin2.err.supplier_required')} />
      )}
      {method === 'ap' && (
        <DayField
          sheet
          label={t('mobile.fin2.exp.pay_date')}
          value={form.due}
          after={addDays(day, -1)}
          until="2099-12-31"
          opens={day}
          onChange={(due) => set({ due })}
          placeholder={t('mobile.expense.pick')}
        />
      )}
    </FormSection>
  );
}
