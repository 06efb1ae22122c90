import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Field, FormSection } from '@/ui/form';
import { joined, serverQty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField, DigitField } from '@/ui/numberField';
import { dec, dotted, isBadNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { adjustLeave, fetchLeaveBalances, setAvailableLeave } from '@/workspaces/hr/leaveBalances';

type Asked = { employee: string; type: string; year: number; sets: boolean };

export default function LeaveBalanceScreen() {
  const { employee = '', type = '', mode, year } = useParams();
  const thisYear = Number(useToday().slice(0, 4));
  const asked = { employee, type, year: Number(year) || thisYear, sets: mode === 'set' };
  return <Correction key={Object.values(asked).join(' ')} {...asked} />;
}

/** Nobody has typed days yet: null. Those of the balance then show, as long as the year is its own. */
const START = { year: '', days: null as string | null, reason: '' };

/** Adds days to a balance or takes some away, or says how many are left. */
function Correction({ employee, type, year, sets }: Asked) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/leave/balances');
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const start = { ...START, year: String(year) };
  const record = useForm(
    async () => ({ row: (await fetchLeaveBalances(employee, year)).find((one) => one.leave_type_id === type) ?? null }),
    () => start,
    start,
    { errorText: hrErr, terms: ({ row }) => row && [row.available, row.used_days, row.reserved_days] },
  );
  const { form, set, data } = record;
  const row = form.year === String(year) ? data?.row : null;
  const days = form.days ?? (sets ? dec(row?.available) : '');
  const action = t(sets ? 'mobile.hr2.w.set_available' : 'mobile.hr2.w.adjust_balance');
  useHeader({ title: joined(action, data?.row?.leave_type_name) });

  const isBad = (text: string) => text !== '-' && isBadNumber(text);
  const save = () => {
    if (isBad(days)) return record.refuse(t('mobile.crm2.bad_number'));
    const place = { employee_id: employee, leave_type_id: type, year: Number(form.year), reason: form.reason.trim() };
    const sent = dotted(days);
    return record.act(
      'save',
      () => (sets ? setAvailableLeave({ ...place, available: sent }) : adjustLeave({ ...place, days: sent })),
      close,
    );
  };
  const known = row && [
    `${t('mobile.hr2.w.available')}: ${serverQty(row.available)}`,
    `${t('mobile.hr2.w.used')}: ${serverQty(row.used_days)}`,
    `${t('mobile.hr2.w.reserved')}: ${serverQty(row.reserved_days)}`,
  ];
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!may || !form.year || ['', '-'].includes(days.trim()) || !form.reason.trim()}
      onSave={save}
    >
      <FormSection
        title={data?.row?.leave_type_name ?? action}
        subtitle={sets ? t('mobile.hr2.w.set_available_hint') : undefined}
      >
        {known && <Text style={kit.muted}>{joined(...known)}</Text>}
        <DigitField
          required
          most={4}
          label={t('mobile.hr2.w.year')}
          value={form.year}
          onChange={(year) => set({ year })}
        />
        <DecimalField
          required
          minus
          comma="first"
          isBad={isBad}
          label={t(sets ? 'mobile.hr2.w.available' : 'mobile.hr2.w.days_plus_minus')}
          value={days}
          onChange={(days) => set({ days })}
        />
        <Field
          required
          label={t('mobile.hr2.w.reason')}
          value={form.reason}
          onChangeText={(reason) => set({ reason })}
        />
      </FormSection>
    </FormScreen>
  );
}
