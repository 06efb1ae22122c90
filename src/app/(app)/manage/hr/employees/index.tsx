import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { fetchEmployees } from '@/core/company/employees';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { ExcelSquare } from '@/ui/excelSquare';
import { joined, moneyWhole } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useHeader } from '@/ui/useHeader';
import { EMPLOYEES_EXCEL, type EmployeeRecord } from '@/workspaces/hr/employees';
import { hrErr } from '@/workspaces/hr/errors';
import { HIDDEN } from '@/workspaces/hr/kit';

type Listed = Pick<
  EmployeeRecord,
  'id' | 'name' | 'employee_no' | 'role_title' | 'phone' | 'active' | 'monthly_salary'
>;
const fetchListed = () =>
  fetchEmployees<Listed>(
    ({ id, name, employee_no, role_title, phone, active, monthly_salary }) => ({
      ...{ id, name, employee_no, role_title, phone, active, monthly_salary },
    }),
    true,
  );

/** Everybody who works here or has. */
export default function Employees() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write', 'payroll.run'));
  useHeader({
    headerRight: writes ? () => <ExcelSquare path={EMPLOYEES_EXCEL} name="employees" errorText={hrErr} /> : undefined,
  });
  return (
    <DataList
      load={fetchListed}
      keyExtractor={(one) => one.id}
      add={writes ? { label: t('mobile.employees_form.new_title'), to: '/manage/hr/employees/new' } : null}
      searchText={(one) => [one.name, one.employee_no, one.role_title, one.phone].join(' ')}
      searchPlaceholder={t('mobile.mgmt.search_employees')}
      emptyText={t('mobile.mgmt.empty_employees')}
      renderItem={(one) => (
        <ListRow
          avatar={one.name}
          title={one.name}
          subtitle={joined(one.employee_no, one.role_title, one.phone)}
          badge={one.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
          value={
            one.monthly_salary == null
              ? HIDDEN
              : t('mobile.mgmt.per_month', { amount: moneyWhole(Number(one.monthly_salary)) })
          }
          onPress={() => router.navigate({ pathname: '/manage/hr/employees/[id]', params: { id: one.id } })}
        />
      )}
    />
  );
}
