import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { yearMonth } from '@/core/paths';
import { ChipSet } from '@/ui/chipSet';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MonthStepper } from '@/ui/monthPicker';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { StaffField } from '@/workspaces/hr/kit';
import { useRunRights } from '@/workspaces/payroll/run/actions';
import { createRun, RUN_TYPES, type RunType } from '@/workspaces/payroll/runs';

/** Empty month: this one, for as long as nobody has chosen. */
const START = { month: '', run_type: 'REGULAR' as RunType, employee: '' };

/** Begins the pay of a month, or the last pay of somebody who leaves. */
export default function NewRun() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const { runs } = useRunRights();
  const thisMonth = useToday().slice(0, 7);
  const record = useForm(null, () => START, START, { errorText: hrErr });
  const { form, set } = record;
  const { run_type, employee } = form;
  const month = form.month || thisMonth;
  const isFinal = run_type === 'FINAL_SETTLEMENT';
  const create = () =>
    record.act(
      'create',
      () => createRun({ ...yearMonth(month), run_type, employee_id: (isFinal && employee) || null }),
      ({ id }) => leave(() => router.replace(`/manage/hr/payroll/${encodeURIComponent(id)}`)),
    );
  return (
    <FormScreen record={record} saveLabel={t('mobile.hr2.w.pr.create')} disabled={!runs} onSave={create}>
      <FormSection icon="calculator-variant-outline" title={t('mobile.hr2.w.period')}>
        <MonthStepper period={month} onChange={(month) => set({ month })} />
        <ChipSet
          options={RUN_TYPES}
          value={run_type}
          onChange={(run_type) => set({ run_type })}
          labelOf={(type) => t(`mobile.hr2.w.pr.types.${type}`)}
        />
        {isFinal && (
          <>
            <StaffField
              required
              formerToo
              title={t('mobile.hr2.w.employee')}
              value={employee}
              onChange={(employee) => set({ employee })}
            />
            <Text style={kit.muted}>{t('mobile.hr2.w.pr.final_hint')}</Text>
          </>
        )}
      </FormSection>
    </FormScreen>
  );
}
