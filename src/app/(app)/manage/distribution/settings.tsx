import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChoiceChips, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, isNoNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TickLine } from '@/ui/tickBox';
import { toggled } from '@/ui/toggled';
import { useForm } from '@/ui/useRecord';
import {
  type ConsignmentSettings,
  fetchDistSettings,
  type SettingsPerson,
  saveDistSettings,
} from '@/workspaces/distribution/settings';

const LOSSES = ['write_off', 'bill'] as const;
type Switches = { [K in keyof ConsignmentSettings]: ConsignmentSettings[K] extends boolean ? K : never };

/** The amount as it is typed. */
const toForm = ({ candidates: _, expeditors: __, ...rules }: ConsignmentSettings) => ({
  ...rules,
  minimum: String(rules.pay_approval_min ?? 0),
});
const START = toForm({
  count_approval: false,
  approver_ids: [],
  candidates: [],
  damaged_default: 'write_off',
  lost_default: 'write_off',
  auto_refill: false,
  refill_locked: false,
  pay_approval: false,
  pay_approval_min: 0,
  pay_exempt_ids: [],
  expeditors: [],
  pay_signature_required: false,
  exp_pay_paid_only: false,
});

export default function DistributionSettings() {
  const { t } = useTranslation();
  const record = useForm(fetchDistSettings, toForm, START, {
    terms: ({ candidates: _, expeditors: __, ...rules }) => rules,
  });
  const { form: rules, data } = record;
  const [saved, setSaved] = useState(false);

  const set = (change: Partial<typeof START>) => {
    record.set(change);
    setSaved(false);
  };
  const save = () => {
    const { minimum, pay_approval } = rules;
    // Other faults the server finds itself, but 1,234 would reach it as 1.234.
    if (pay_approval && isBadMoney(minimum) && !isNoNumber(minimum)) return record.refuse(t('mobile.crm2.bad_number'));
    const hidden = !pay_approval && isBadMoney(minimum); // nobody can correct it there
    setSaved(false);
    return record.act(
      'save',
      () => saveDistSettings(rules, hidden ? String(data?.pay_approval_min) : minimum),
      (now) => {
        record.setData(now);
        record.reset(); // what was typed is what it says now
        setSaved(true);
      },
    );
  };
  const toggle = (field: Switches[keyof Switches], title: string, subtitle: string) => (
    <ToggleRow title={title} subtitle={subtitle} value={rules[field]} onChange={(on) => set({ [field]: on })} />
  );
  const loss = (field: 'damaged_default' | 'lost_default') => (
    <>
      <ChoiceChips
        label={t(`mobile.dist2.${field}`)}
        options={LOSSES}
        selected={rules[field]}
        onSelect={(action) => set({ [field]: action })}
        labelOf={(action) => t(`mobile.dist2.loss_${action}`)}
      />
    </>
  );
  return (
    <FormScreen saveLabel={t('mobile.admin_lists.save')} onSave={save} record={record} showAt={saved ? 0 : null}>
      {saved && <Notice tone="green" icon="check-circle-outline" text={t('mobile.settings_form.saved')} />}
      <FormSection
        icon="clipboard-check-outline"
        title={t('mobile.dist2.sec_counts')}
        subtitle={t('mobile.dist2.sec_counts_sub')}
      >
        {toggle('count_approval', t('mobile.dist2.count_approval'), t('mobile.dist2.count_approval_sub'))}
        {rules.count_approval && data && data.candidates.length > 0 && (
          <>
            <People
              title={t('mobile.dist2.approvers')}
              people={data.candidates}
              chosen={rules.approver_ids}
              onChange={(approver_ids) => set({ approver_ids })}
            />
            <Text style={kit.muted}>{t('mobile.dist2.approvers_hint')}</Text>
          </>
        )}
        {loss('damaged_default')}
        {loss('lost_default')}
        {toggle('auto_refill', t('mobile.dist2.auto_refill'), t('mobile.dist2.auto_refill_sub'))}
        {toggle('refill_locked', t('mobile.dist2.refill_locked'), t('mobile.dist2.refill_locked_sub'))}
      </FormSection>
      <FormSection
        icon="cash-check"
        title={t('mobile.dist2.sec_payments')}
        subtitle={t('mobile.dist2.sec_payments_sub')}
      >
        {toggle('pay_approval', t('mobile.dist2.pay_approval'), t('mobile.dist2.pay_approval_sub'))}
        {rules.pay_approval && (
          <>
            <MoneyField
              label={t('mobile.dist2.pay_min')}
              helper={t('mobile.dist2.pay_min_hint')}
              value={rules.minimum}
              onChange={(minimum) => set({ minimum })}
            />
            {data && data.expeditors.length > 0 && (
              <People
                title={t('mobile.dist2.pay_exempt')}
                people={data.expeditors}
                chosen={rules.pay_exempt_ids}
                onChange={(pay_exempt_ids) => set({ pay_exempt_ids })}
              />
            )}
          </>
        )}
        {toggle('pay_signature_required', t('mobile.dist2.pay_signature'), t('mobile.dist2.pay_signature_sub'))}
        {toggle('exp_pay_paid_only', t('mobile.dist2.paid_only'), t('mobile.dist2.paid_only_sub'))}
      </FormSection>
    </FormScreen>
  );
}

type PeopleProps = {
  title: string;
  people: readonly SettingsPerson[];
  chosen: readonly string[];
  onChange: (ids: string[]) => void;
};

function People({ title, people, chosen, onChange }: PeopleProps) {
  return (
    <View>
      <FieldLabel>{title}</FieldLabel>
      {people.map(({ id, name }) => (
        <TickLine key={id} label={name} on={chosen.includes(id)} onChange={() => onChange(toggled(chosen, id))} />
      ))}
    </View>
  );
}
