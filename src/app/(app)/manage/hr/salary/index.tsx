import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { monthLabel } from '@/ui/days';
import { ExcelSquare } from '@/ui/excelSquare';
import { fmtDate, joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useHeader } from '@/ui/useHeader';
import { hrErr } from '@/workspaces/hr/errors';
import { fetchSalaryPayments, SALARIES_EXCEL } from '@/workspaces/payroll/payments';

/** Salaries that were paid one by one, and those of the payroll runs. */
export default function SalaryPayments() {
  const { t, i18n } = useTranslation();
  const pays = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.run'));
  useHeader({
    headerRight: pays
      ? () => <ExcelSquare path={SALARIES_EXCEL} name="salary-payments" errorText={hrErr} />
      : undefined,
  });
  const monthOf = (period: string) => monthLabel(`${period}-01`, i18n.language);
  return (
    <DataList
      load={fetchSalaryPayments}
      keyExtractor={(one) => one.id}
      add={pays ? { label: t('mobile.hr2.pay.title'), to: '/manage/hr/salary/new' } : null}
      searchText={(one) => `${one.employee_name ?? ''} ${one.period} ${monthOf(one.period)}`}
      emptyText={t('mobile.mgmt.empty_salary')}
      renderItem={(one) => (
        <ListRow
          avatar={one.employee_name || '—'}
          title={one.employee_name || '—'}
          subtitle={joined(monthOf(one.period), codeText('accounts.', one.account), fmtDate(one.created_at))}
          subLines={3}
          value={money(one.amount)}
        />
      )}
    />
  );
}
