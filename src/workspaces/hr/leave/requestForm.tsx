import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { DayField } from '@/ui/dayField';
import { addDays, today } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { decimal, serverQty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { StaffField } from '../kit';
import { type LeavePreview, previewLeave, submitLeave } from '../leaveRequests';
import { fetchLeaveTypes, fetchMyLeaveTypes } from '../leaveTypes';
import { bodyOf, daysOf, START, withHalf, withStart, withType } from './request';

/** Asks for leave: for anybody, or for oneself. The server tells beforehand what it costs and what is in the way. */
export function LeaveRequestForm({ mode }: { mode: 'hr' | 'self' }) {
  const { t } = useTranslation();
  const own = mode === 'self';
  const now = useToday();
  const close = useClose(own ? '/manage/hr/my' : '/manage/hr/leave');
  const types = useFresh(() => (own ? fetchMyLeaveTypes() : fetchLeaveTypes()), { focus: false, errorText: hrErr });
  const record = useForm<never, typeof START>(null, () => START, START, { errorText: hrErr });
  const { form, set } = record;
  const days = daysOf(form, now);
  const ready = !!form.type && (own || !!form.employee);

  const { reason: _, ...asked } = bodyOf(form, own, now);
  const preview = useAnswer(
    async () => ({ of: form.employee, ...(await previewLeave(bodyOf(form, own, now))) }),
    ready ? JSON.stringify(asked) : null,
    { wait: 350, keep: true, errorText: hrErr },
  );
  const shown = preview.error || preview.data?.of !== form.employee ? null : preview.data; // another's days are not theirs

  if (!types.data) return <PageState error={types.error} onRetry={() => types.reload()} />;
  const offered = types.data.filter((one) => one.is_active);
  const type = offered.find((one) => one.id === form.type);
  const save = () => record.act('save', () => submitLeave(bodyOf(form, own, today())), close);
  return (
    <FormScreen
      record={record}
      saveLabel={t('mobile.hr2.w.submit')}
      disabled={!ready || preview.busy || (shown?.problems.length ?? 0) > 0}
      onSave={save}
    >
      <FormSection
        title={t('mobile.hr2.leave.sec_what')}
        subtitle={own ? undefined : t('mobile.hr2.leave.sec_what_sub')}
      >
        {!own && (
          <StaffField
            required
            title={t('mobile.hr2.w.employee')}
            placeholder={t('mobile.ui.select')}
            value={form.employee}
            onChange={(employee) => set({ employee })}
          />
        )}
        {offered.length === 0 ? (
          <Text style={kit.text}>{t('mobile.hr2.leave.no_types')}</Text>
        ) : (
          <SelectField
            required
            captioned
            title={t('mobile.hr2.w.leave_type')}
            placeholder={t('mobile.ui.select')}
            options={offered.map(({ id, name }) => ({ id, label: name }))}
            selectedId={form.type || undefined}
            onSelect={(id) =>
              set((form) =>
                withType(
                  form,
                  offered.find((one) => one.id === id),
                ),
              )
            }
          />
        )}
      </FormSection>
      <FormSection title={t('mobile.hr2.leave.sec_when')}>
        <DayField
          required
          label={t('mobile.hr2.leave.start')}
          value={days.first}
          after={addDays(now, -400)}
          until={addDays(now, 400)}
          onChange={(start) => set((form) => withStart(form, start, now))}
        />
        {!form.half && (
          <DayField
            required
            label={t('mobile.hr2.leave.end')}
            value={days.last}
            after={addDays(days.first, -1)}
            until={addDays(now, 800)}
            onChange={(end) => set({ end })}
          />
        )}
        {type?.allow_half_day !== false && (
          <ToggleRow
            title={t('mobile.hr2.leave.half_day')}
            subtitle={t('mobile.hr2.leave.half_day_sub')}
            value={form.half}
            onChange={(half) => set((form) => withHalf(form, half))}
          />
        )}
        {!own && (
          <ToggleRow
            title={t('mobile.hr2.leave.use_previous')}
            subtitle={t('mobile.hr2.leave.use_previous_sub')}
            value={form.previous}
            onChange={(previous) => set({ previous })}
          />
        )}
        <Field
          multiline
          label={t('mobile.hr2.w.reason')}
          value={form.reason}
          onChangeText={(reason) => set({ reason })}
        />
      </FormSection>
      {ready && (
        <FormSection title={t('mobile.hr2.leave.sec_preview')}>
          {shown ? <Preview of={shown} /> : preview.error ? <ErrorLine text={preview.error} /> : <PageState inline />}
        </FormSection>
      )}
    </FormScreen>
  );
}

const days = (n: Amount | null) => decimal(serverQty(n ?? 0));

function Preview({ of }: { of: LeavePreview }) {
  const { t } = useTranslation();
  return (
    <>
      <Text style={kit.strong}>{t('mobile.hr2.leave.days_counted', { days: days(of.days) })}</Text>
      {of.portions.map((one) => (
        <Pair
          key={one.year}
          label={String(one.year)}
          color={Number(one.available_after) < 0 ? colors.danger : undefined}
          value={t('mobile.hr2.leave.portion', {
            days: days(one.days),
            before: days(one.available_before),
            after: days(one.available_after),
          })}
        />
      ))}
      {of.problems.map(({ code, message }, i) => (
        <ErrorLine key={i} text={`• ${codeText('mobile.hr2.err.', code, message)}`} />
      ))}
    </>
  );
}
