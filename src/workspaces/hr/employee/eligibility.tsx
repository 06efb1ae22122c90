import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field, ToggleRow } from '@/ui/form';
import { decimal, fmtDate, serverQty } from '@/ui/format';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { DecimalField, DigitField } from '@/ui/numberField';
import { dec, isBadNumber } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { hrErr } from '../errors';
import { partDays, partLabel } from '../leave/basis';
import {
  type EligibilityInput,
  fetchEligibility,
  LEAVE_BASE_CATEGORIES,
  type LeaveEligibility,
  saveEligibility,
} from '../leaveBalances';
import { useStaffRights } from './rights';

const START = { category: '', experience: '', children: '0', disabled: false, single: false, extra: '', why: '' };
const toForm = (one: LeaveEligibility): typeof START => ({
  category: one.leave_base_category ?? '',
  experience: dec(one.prior_experience_years),
  children: String(one.leave_children_under_14),
  disabled: one.leave_disabled_child,
  single: one.leave_single_father,
  extra: dec(one.leave_extra_days),
  why: one.leave_extra_reason ?? '',
});
const toBody = (form: typeof START): EligibilityInput => ({
  leave_base_category: (form.category || null) as EligibilityInput['leave_base_category'],
  prior_experience_years: form.experience || '0',
  leave_children_under_14: Number(form.children),
  leave_disabled_child: form.disabled,
  leave_single_father: form.single,
  leave_extra_days: form.extra || '0',
  leave_extra_reason: form.why.trim() || null,
});

/** What the yearly leave of an employee is made up of: changed above, reckoned below. */
export function Eligibility({ employee, onSaved }: { employee: string; onSaved: () => unknown }) {
  const { t } = useTranslation();
  const { writes } = useStaffRights();
  const [saved, setSaved] = useState(false);
  const record = useForm(() => fetchEligibility(employee), toForm, START, {
    errorText: hrErr,
    focus: true, // it builds on the employee's own data
  });
  const { data, form, busy } = record;
  const told = record.refusal ?? record.error;
  if (!data) return <PageState inline error={record.error} onRetry={() => record.reload()} />;

  const set = (change: Partial<typeof START>) => {
    setSaved(false);
    record.set(change);
  };
  const save = () => {
    if (isBadNumber(form.experience, form.extra)) return record.refuse(t('mobile.crm2.bad_number'));
    return record.act(
      'save',
      () => saveEligibility(employee, toBody(form)),
      () => {
        setSaved(true);
        onSaved();
      },
    );
  };
  const raises = Number(form.children) > 1 || form.disabled;
  const misses = raises && data.gender !== 'FEMALE' && !form.single;
  return (
    <>
      <Panel title={t('mobile.hr2.w.elig.title')}>
        <Sending value={record.sending || !writes}>
          <SelectField
            title={t('mobile.hr2.w.elig.category')}
            captioned
            disabled={!writes}
            options={[
              { id: null, label: t('mobile.hr2.w.elig.cat_default') },
              ...LEAVE_BASE_CATEGORIES.map((one) => ({
                id: one,
                label: `${t(`mobile.hr2.w.elig.cat.${one}`)} (${t(`mobile.hr2.w.elig.cat_days.${one}`)})`,
              })),
            ]}
            selectedId={form.category || null}
            onSelect={(id) => set({ category: id ?? '' })}
          />
          <DecimalField
            label={t('mobile.hr2.w.elig.prior_experience')}
            value={form.experience}
            onChange={(experience) => set({ experience })}
            comma="first"
          />
          <DigitField
            label={t('mobile.hr2.w.elig.children')}
            value={form.children}
            onChange={(typed) => set({ children: String(Number(typed)) })}
          />
          <ToggleRow
            title={t('mobile.hr2.w.elig.disabled_child')}
            value={form.disabled}
            disabled={!writes}
            onChange={(disabled) => set({ disabled })}
          />
          {data.gender !== 'FEMALE' && (
            <ToggleRow
              title={t('mobile.hr2.w.elig.single_father')}
              value={form.single}
              disabled={!writes}
              onChange={(single) => set({ single })}
            />
          )}
          {misses && (
            <Notice
              tone="orange"
              text={t(data.gender ? 'mobile.hr2.w.elig.child_days_who' : 'mobile.hr2.w.elig.gender_missing')}
            />
          )}
          <DecimalField
            label={t('mobile.hr2.w.elig.extra_days')}
            value={form.extra}
            onChange={(extra) => set({ extra })}
            comma="first"
          />
          <Field
            label={t('mobile.hr2.w.elig.extra_reason')}
            placeholder={t('mobile.hr2.w.elig.extra_reason_hint')}
            value={form.why}
            onChangeText={(why) => set({ why })}
          />
        </Sending>
        {saved && <Notice tone="green" text={t('mobile.hr2.w.elig.saved')} />}
        {told ? <ErrorLine text={told} /> : null}
        <MineAgain record={record} />
        {writes && <Button label={t('common.save')} busy={busy !== null} onPress={save} />}
      </Panel>
      <Entitlement of={data} />
    </>
  );
}

function Entitlement({ of }: { of: LeaveEligibility }) {
  const { t } = useTranslation();
  const known = of.leave_type_id;
  const total = `${serverQty(of.total)} ${t('mobile.hr2.w.elig.days')}`;
  return (
    <Panel
      title={known ? t('mobile.hr2.w.elig.total_for', { year: of.year, type: of.leave_type_name }) : undefined}
      right={known ? <Text style={kit.amount}>{total}</Text> : null}
    >
      {known ? (
        of.parts.map((part, i) => <Pair key={i} label={partLabel(part)} value={partDays(part)} />)
      ) : (
        <Text style={kit.text}>{t('mobile.hr2.w.elig.no_annual_type')}</Text>
      )}
      <Pair
        label={t('mobile.hr2.w.elig.experience_now')}
        value={`${decimal(serverQty(of.experience_years))} ${t('mobile.hr2.w.elig.years')}`}
      />
      {of.first_leave_from && (
        <Pair label={t('mobile.hr2.w.elig.first_leave_from')} value={fmtDate(of.first_leave_from)} />
      )}
      <Text style={kit.muted}>{t('mobile.hr2.w.elig.holidays_note')}</Text>
    </Panel>
  );
}
