import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ChoiceChips, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, isBadNumber } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import {
  type ConsignmentSettings,
  fetchDistSettings,
  type SettingsPerson,
  saveDistSettings,
} from '@/workspaces/distribution/settings';

export default function DistributionSettings() {
  const { data, error, reload } = useFresh(fetchDistSettings, { focus: false });
  return data ? <Rules loaded={data} /> : <PageState error={error} onRetry={() => reload()} />;
}

const LOSSES = ['write_off', 'bill'] as const;
type Switches = { [K in keyof ConsignmentSettings]: ConsignmentSettings[K] extends boolean ? K : never };

function Rules({ loaded }: { loaded: ConsignmentSettings }) {
  const { t } = useTranslation();
  const [rules, setRules] = useState(loaded);
  const [minimum, setMinimum] = useState(String(loaded.pay_approval_min ?? 0));
  const [saved, setSaved] = useState(false);
  const { busy, error, setError, run } = useAction();
  const locked = busy !== null; // the answer becomes the form
  useStay(locked);

  const set = (change: Partial<ConsignmentSettings>) => {
    setRules({ ...rules, ...change });
    setSaved(false);
  };
  const save = () => {
    // Other faults the server finds itself, but 1,234 would reach it as 1.234.
    if (isBadMoney(minimum) && !isBadNumber(minimum)) return setError(t('mobile.crm2.bad_number'));
    return run('save', async () => {
      setSaved(false);
      setRules(await saveDistSettings(rules, minimum));
      setSaved(true);
    });
  };
  const toggle = (field: Switches[keyof Switches], title: string, subtitle: string) => (
    <ToggleRow
      title={title}
      subtitle={subtitle}
      value={rules[field]}
      onChange={(on) => set({ [field]: on })}
      disabled={locked}
    />
  );
  const loss = (field: 'damaged_default' | 'lost_default') => (
    <>
      <FieldLabel>{t(`mobile.dist2.${field}`)}</FieldLabel>
      <ChoiceChips
        options={LOSSES}
        selected={rules[field]}
        onSelect={(action) => set({ [field]: action })}
        labelOf={(action) => t(`mobile.dist2.loss_${action}`)}
        disabled={locked}
      />
    </>
  );
  return (
    <FormScreen
      saveLabel={t('mobile.admin_lists.save')}
      onSave={save}
      saving={locked}
      error={error}
      showAt={saved ? 0 : null}
    >
      {saved && <Notice tone="green" icon="check-circle-outline" text={t('mobile.settings_form.saved')} />}
      <FormSection
        icon="clipboard-check-outline"
        title={t('mobile.dist2.sec_counts')}
        subtitle={t('mobile.dist2.sec_counts_sub')}
      >
        {toggle('count_approval', t('mobile.dist2.count_approval'), t('mobile.dist2.count_approval_sub'))}
        {rules.count_approval && rules.candidates.length > 0 && (
          <>
            <People
              title={t('mobile.dist2.approvers')}
              people={rules.candidates}
              chosen={rules.approver_ids}
              onChange={(approver_ids) => set({ approver_ids })}
              disabled={locked}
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
              value={minimum}
              onChange={(text) => {
                setMinimum(text);
                setSaved(false);
              }}
              editable={!locked}
            />
            {rules.expeditors.length > 0 && (
              <People
                title={t('mobile.dist2.pay_exempt')}
                people={rules.expeditors}
                chosen={rules.pay_exempt_ids}
                onChange={(pay_exempt_ids) => set({ pay_exempt_ids })}
                disabled={locked}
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
  disabled: boolean;
};

function People({ title, people, chosen, onChange, disabled }: PeopleProps) {
  return (
    <View>
      <FieldLabel>{title}</FieldLabel>
      {people.map(({ id, name }) => {
        const on = chosen.includes(id);
        return (
          <Tap
            key={id}
            role="checkbox"
            on={on}
            disabled={disabled}
            onPress={() => onChange(on ? chosen.filter((one) => one !== id) : [...chosen, id])}
            style={s.person}
          >
            <TickBox on={on} />
            <Text style={[kit.text, kit.fill]}>{name}</Text>
          </Tap>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({ person: { ...kit.row, minHeight: 44 } });
