import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Figure, Figures } from '@/ui/figure';
import { joined, serverQty } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { LeaveTab } from '@/workspaces/hr/employee/leaveTab';
import { PayTab } from '@/workspaces/hr/employee/payTab';
import { RecordTab } from '@/workspaces/hr/employee/recordTab';
import { recordPath, useStaffRights } from '@/workspaces/hr/employee/rights';
import { TABS } from '@/workspaces/hr/employee/tabs';
import {
  type EmployeeRecord,
  type EmployeeSummary,
  fetchEmployee,
  fetchEmployeeSummary,
} from '@/workspaces/hr/employees';
import { hrErr } from '@/workspaces/hr/errors';
import { HIDDEN, mask, staffLabel } from '@/workspaces/hr/kit';

type Card = { employee: EmployeeRecord; summary: EmployeeSummary | null };
const load = async (id: string): Promise<Card> => {
  const [employee, summary] = await Promise.all([fetchEmployee(id), fetchEmployeeSummary(id).catch(() => null)]);
  return { employee, summary };
};

/** Who an employee is, what is earned, and all the dated papers. */
export default function EmployeeCard() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const card = useFresh(() => load(id), { question: id, errorText: hrErr });
  const { writes } = useStaffRights();
  const [tab, setTab] = useState<(typeof TABS)[number]>('compensation');
  const employee = card.data?.employee;
  useHeader({
    title: employee ? staffLabel(employee) : t('mobile.hr2.w.hr_record'),
    headerRight: () => (
      <HeaderSquare
        icon="pencil-outline"
        label={t('common.edit')}
        onPress={() => router.navigate(`/manage/hr/employees/edit?id=${encodeURIComponent(id)}`)}
      />
    ),
  });
  return (
    <RecordPage record={card}>
      {(now) => (
        <>
          <Head of={now} />
          {writes && (
            <Button
              leads
              look="soft"
              icon="account-switch-outline"
              label={t('mobile.hr2.w.change_status')}
              onPress={() => router.navigate(recordPath(id, 'status'))}
            />
          )}
          <ChipSet
            scroll
            tabs
            look="pill"
            options={TABS}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`mobile.hr2.w.tabs.${one}`)}
          />
          {tab === 'leave' && <LeaveTab employee={id} />}
          {tab === 'pay' && <PayTab employee={id} />}
          {tab !== 'leave' && tab !== 'pay' && <RecordTab key={tab} kind={tab} employee={id} onChanged={card.reload} />}
        </>
      )}
    </RecordPage>
  );
}

const toneOf = (status: string) => (status === 'TERMINATED' ? 'grey' : status === 'ACTIVE' ? 'green' : 'orange');

function Head({ of: { employee, summary } }: { of: Card }) {
  const { t } = useTranslation();
  const { name, employment_status: status, role_title } = employee;
  const earns = summary?.has_salary;
  const hours = summary && `${serverQty(summary.norm_hours_this_month)} ${t('mobile.hr2.w.hours_short')}`;
  const source = summary && codeText('mobile.hr2.w.norm_sources.', summary.norm_source);
  return (
    <>
      <Panel title={name} right={<Pill label={codeText('mobile.hr2.w.statuses.', status)} tone={toneOf(status)} />}>
        <Pair none="—" label={t('mobile.hr2.w.department')} value={summary?.department} />
        <Pair none="—" label={t('mobile.hr2.w.position')} value={summary?.position || role_title} />
        <Pair none="—" label={t('mobile.hr2.w.manager')} value={summary?.manager} />
        <Pair none="—" label={t('mobile.hr2.w.contract')} value={summary?.contract_no} />
      </Panel>
      <Figures across={2}>
        <Figure
          label={t('mobile.hr2.w.current_salary')}
          value={!summary ? '—' : earns ? mask(summary.current_salary) : t('mobile.hr2.w.no_salary')}
          color={summary && !earns ? TINT.orange.fg : undefined}
        />
        <Figure
          label={t('mobile.hr2.w.hourly_rate')}
          value={summary?.hourly_rate != null ? mask(summary.hourly_rate) : earns ? HIDDEN : '—'}
        />
      </Figures>
      <Pair label={t('mobile.hr2.w.norm_this_month')} value={joined(hours, source) || '—'} />
    </>
  );
}
