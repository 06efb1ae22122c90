import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageScroll } from '@/ui/pageScroll';
import { useParams } from '@/ui/useParams';
import { StaffField } from '@/workspaces/hr/kit';
import { Balances } from '@/workspaces/hr/leave/balances';

export default function LeaveBalancesScreen() {
  const { employee = '' } = useParams();
  return <Choice key={employee} asked={employee} />;
}

/** How many days of leave somebody has, and where they came from. */
function Choice({ asked }: { asked: string }) {
  const { t } = useTranslation();
  const [employee, setEmployee] = useState(asked);
  const head = (
    <StaffField
      title={t('mobile.hr2.w.employee')}
      placeholder={t('mobile.hr2.err.employee_required')}
      formerToo
      only={({ id, active }) => active !== false || id === asked}
      value={employee}
      onChange={setEmployee}
    />
  );
  return employee ? <Balances key={employee} employee={employee} head={head} /> : <PageScroll>{head}</PageScroll>;
}
