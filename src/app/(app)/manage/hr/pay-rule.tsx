/*
 * Edits how one category of hours or days is paid. The rule is found by id in the fetched list,
 * toForm turns it into text fields and switches, and toBody turns those back into the request.
 * Between the two, save checks the numbers and refuses unreadable ones. A user who may change
 * settings but not see amounts gets a notice and a disabled save button when the amounts were
 * withheld.
 */
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { Notice } from '@/ui/notice';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadAmount, isBadNumber, sendDec } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { ruleErr } from '@/workspaces/hr/errors';
import { lineName } from '@/workspaces/payroll/payLines';
import { fetchPayRules, PAY_BASES, type PayRule, type PayRuleInput, savePayRule } from '@/workspaces/payroll/rules';

/**
 * Names the form's boolean fields and gives their labels and the order of their rows. A new switch
 * must also be a field of PayRuleInput and needs an entry in START and in toForm.
 */
const SWITCHES = {
  exempt_income_tax: 'mobile.hr2.w.pr.exempt_reaches_tax',
  exempt_contributions: 'mobile.hr2.w.pr.exempt_reaches_contrib',
  alimony_eligible: 'mobile.hr2.w.alimony_base',
  active: 'mobile.hr2.w.active',
} as const;
/**
 * The numbers are strings here because the fields hold whatever has been typed so far. They become
 * request values only in toBody.
 */
type RuleForm = Pick<PayRuleInput, keyof typeof SWITCHES | 'basis'> &
  Record<'label' | 'multiplier' | 'flat' | 'grossUp' | 'exempt', string>;
/**
 * Fills the form until the rule has loaded. It can't be saved by accident, since the blank label
 * and multiplier keep the save button disabled.
 */
const START: RuleForm = {
  ...{ label: '', basis: 'HOURLY_RATE', multiplier: '', flat: '', grossUp: '', exempt: '' },
  ...{ exempt_income_tax: false, exempt_contributions: false, alimony_eligible: false, active: false },
};
/**
 * The switches are copied one by one instead of spreading the rest, because toBody spreads its
 * form into the request. Spreading here would carry other fields of the rule, such as
 * category_code, into what is sent.
 */
const toForm = ({ label, basis, multiplier, flat_amount, gross_up_factor, exempt_per_unit, ...of }: PayRule) => ({
  ...{ label, basis, multiplier: dec(multiplier), flat: dec(flat_amount) },
  ...{ grossUp: dec(gross_up_factor), exempt: dec(exempt_per_unit) },
  exempt_income_tax: of.exempt_income_tax,
  exempt_contributions: of.exempt_contributions,
  alimony_eligible: of.alimony_eligible,
  active: of.active,
});
/**
 * Undoes the renaming of toForm, so flat, grossUp and exempt return to their request names, while
 * basis and the switches pass through in the spread. If sendDec gives null or undefined for the
 * exemption, "0" is sent in its place; the other two optional numbers go out just as sendDec
 * returns them.
 */
const toBody = ({ label, multiplier, flat, grossUp, exempt, ...form }: RuleForm): PayRuleInput => ({
  ...form,
  label: label.trim(),
  multiplier: dotted(multiplier),
  flat_amount: sendDec(flat),
  gross_up_factor: sendDec(grossUp),
  exempt_per_unit: sendDec(exempt) ?? '0',
});

export default function PayRuleScreen() {
  const { id = '' } = useParams();
  // Keyed by id, so a different rule never starts with the text typed for the last one.
  return <PayRuleForm key={id} id={id} />;
}

/** How the hours or days of one kind are paid. */
function PayRuleForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/settings');
  // Changing rules and seeing amounts are separate permissions, which is why a user can hold this
  // one and still meet hidden amounts.
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const seesPay = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.view_amounts'));
  const record = useForm(() => fromList(fetchPayRules(), id), toForm, START, { errorText: ruleErr });
  const { form, set, data } = record;
  // The title is built from the category code and not from the editable label, so it stays put
  // while the name is being typed. Until the rule has loaded, a general heading takes its place.
  const code = data?.category_code ?? '';
  const title = data ? lineName({ code, label: code }) : t('mobile.hr2.w.pr.pay_rules');
  useHeader({ title, headerBackTitle: t('mobile.common.back') });
  // Before loading, data?.exempt_per_unit is undefined and not null, so the strict comparison
  // keeps the notice from flashing up while the rule is on its way.
  const isHidden = !seesPay && data?.exempt_per_unit === null; // saved like this, the amounts would be gone
  // The checks follow the fields: the multiplier and gross-up are decimals and go to isBadNumber,
  // the flat amount and exemption are money and go to isBadAmount. All four must pass before
  // toBody converts them.
  const save = () =>
    isBadNumber(form.multiplier, form.grossUp) || isBadAmount(form.flat, form.exempt)
      ? record.refuse(t('mobile.crm2.bad_number'))
      : record.act('save', () => savePayRule(id, toBody(form)), close);
  // The select hands back a plain id, and casting it to a basis holds because its options are
  // built from PAY_BASES. Object.keys likewise loses the key type, so the switch names are cast
  // back to let form[name] and the computed key in set work for each row.
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!edits || isHidden || !form.label.trim() || !form.multiplier.trim()}
      onSave={save}
    >
      {isHidden && <Notice tone="orange" icon="eye-off-outline" text={t('mobile.hr4.rates.hidden')} />}
      <FormSection icon="cash-clock" title={title} subtitle={code}>
        <Field required label={t('mobile.hr2.w.name')} value={form.label} onChangeText={(label) => set({ label })} />
        <SelectField
          captioned
          title={t('mobile.hr2.w.method')}
          options={PAY_BASES.map((basis) => ({ id: basis, label: t(`mobile.hr2.w.pr.bases.${basis}`) }))}
          selectedId={form.basis}
          onSelect={(basis) => set({ basis: basis as RuleForm['basis'] })}
        />
        <DecimalField
          required
          comma="first"
          label={t('mobile.hr2.w.pr.multiplier')}
          value={form.multiplier}
          onChange={(multiplier) => set({ multiplier })}
        />
        <MoneyField
          comma="first"
          label={t('mobile.hr2.w.pr.flat')}
          value={form.flat}
          onChange={(flat) => set({ flat })}
        />
        <DecimalField
          comma="first"
          label={t('mobile.hr2.w.pr.gross_up')}
          value={form.grossUp}
          onChange={(grossUp) => set({ grossUp })}
        />
        <MoneyField
          comma="first"
          label={t('mobile.hr2.w.pr.exempt_unit')}
          value={form.exempt}
          onChange={(exempt) => set({ exempt })}
        />
      </FormSection>
      <FormSection>
        {(Object.keys(SWITCHES) as (keyof typeof SWITCHES)[]).map((name) => (
          <ToggleRow key={name} title={t(SWITCHES[name])} value={form[name]} onChange={(on) => set({ [name]: on })} />
        ))}
      </FormSection>
    </FormScreen>
  );
}
