/*
 * Edits one customer, or starts a new one when there is no id. `useForm` loads the profile and
 * turns it into a draft with `draftOf`; the fields read from that draft and write partial changes
 * back through `set`. Saving first asks `faultOf` for a reason to refuse, then builds the request
 * with `bodyOf` and passes it to `saveCustomer`. Rights and company modules decide on some of the
 * fields, and the choices for others are fetched apart from the record, so a list that is empty or
 * not there yet simply leaves its field out.
 */
import { useTranslation } from 'react-i18next';
import { keptSince } from '@/core/api';
import { fetchCurrencies } from '@/core/company/currencies';
import { useCompanyModule } from '@/core/features';
import { hasPerm, useAuthStore } from '@/core/session';
import { useUiHidden } from '@/core/uiLayout';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { useStatusLabel } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchCustomerProfile, fetchExpeditorOptions, fetchRegionNames, saveCustomer } from '../customers';
import { fetchPriceLists } from '../priceLists';
import { PAYMENT_TERMS, TIERS } from '../records';
import { bodyOf, type CustomerDraft, draftOf, emptyCustomer, faultOf } from './draft';

/**
 * Stands outside the component so that every render passes the same object.
 */
const ONCE = { focus: false };

/** Saving sends every field, so the phone's old copy would undo what others have changed since. */
async function loadForChange(id: string) {
  const profile = await fetchCustomerProfile(id);
  // Failing here keeps a draft from being made of the old copy, so there is nothing outdated to
  // save.
  if (keptSince(profile)) throw new Error('only an old copy');
  return profile;
}

/** A new customer, or the one with this id. */
export function CustomerForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/customers/list');
  const claims = useAuthStore((session) => session.claims);
  // Needs both the module and the right. Without them the agents are not fetched, their field
  // stays away, and `bodyOf` is told so by its last argument.
  const mayAssign = useCompanyModule('field') && hasPerm(claims, 'customers.assign');
  // Governs only whether the deposit switch is drawn; the draft keeps its value for it either way.
  const keepsDeposits = useCompanyModule('distribution');
  // Hidden notes are still shown when the loaded record has some. The test looks at the record and
  // not at the draft, so the field does not vanish while its text is being deleted.
  const hidden = useUiHidden('customer');
  // A null loader stands for a new customer, whose draft starts from `emptyCustomer`.
  const record = useForm(id ? () => loadForChange(id) : null, draftOf, emptyCustomer);
  const { form, set } = record;
  // Null in place of the function means that there is nothing to fetch for someone who may not
  // assign.
  const agents = useFresh(mayAssign ? fetchExpeditorOptions : null, ONCE).data ?? [];
  // A district that has left this list cannot be among the options, so its name is shown as the
  // placeholder and stays in the draft until another is chosen.
  const regions = useFresh(fetchRegionNames, ONCE).data ?? [];
  // The options leave out inactive lists except the customer's own, which would otherwise lose its
  // label. With A active, B and C inactive and the customer on B, the choice is the base price, A
  // or B.
  const priceLists = useFresh(fetchPriceLists, ONCE).data ?? [];
  // The currency field appears only when at least two active ones remain, since a single one
  // leaves nothing to choose. The option with a null id stands for the base currency.
  const currencies = (useFresh(fetchCurrencies, ONCE).data ?? []).filter((one) => one.active);

  // A fault is the key of a text: it is shown through `refuse` and nothing is sent.
  const save = () => {
    const fault = faultOf(form);
    if (fault) return record.refuse(t(fault));
    // `bodyOf` sets the form against a second draft, made from `now` or, when there is no record,
    // `emptyCustomer`. Both are drafts, so like is compared with like. `close` is passed along
    // rather than called here, so that `act` decides when the screen is left.
    return record.act(
      'save',
      (now) => saveCustomer(id, bodyOf(form, now ? draftOf(now) : emptyCustomer, mayAssign)),
      close,
    );
  };
  // Two fields change what they store. The payment chips show a null method as 'none' and turn it
  // back to null on selection, as null itself is no option. The VAT code is put in capitals by
  // `toUpperCase`, because `autoCapitalize` only steers the keyboard and pasted text would slip
  // past it: 'ab12' is kept as 'AB12'.
  return (
    <FormScreen
      saveLabel={t('mobile.customers_form.save')}
      onSave={save}
      record={record}
      disabled={!hasPerm(claims, 'customers.write')}
    >
      <ContactSection form={form} set={set} />
      <LoyaltySection form={form} set={set} />
      <FormSection
        icon="credit-card-outline"
        title={t('mobile.mgmt.sec_credit')}
        subtitle={t('mobile.mgmt.sec_credit_sub')}
      >
        <ChoiceChips
          label={t('mobile.customers_form.payment_terms')}
          options={PAYMENT_TERMS}
          selected={form.payment_terms}
          onSelect={(payment_terms) => set({ payment_terms })}
          labelOf={(terms) => t(`mobile.mgmt.terms_${terms}`)}
        />
        <MoneyField
          label={t('mobile.customers_form.credit_limit')}
          placeholder="0"
          value={form.credit_limit}
          onChange={(credit_limit) => set({ credit_limit })}
        />
        <Field
          label={t('mobile.cust2.vat_code')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={form.vat_code}
          onChangeText={(text) => set({ vat_code: text.toUpperCase() })}
        />
        {currencies.length > 1 && (
          <SelectField
            captioned
            title={t('mobile.cust2.currency')}
            options={[
              { id: null, label: t('mobile.cust2.currency_base') },
              ...currencies.map(({ code, symbol }) => ({
                id: code,
                label: [code, symbol].filter(Boolean).join(' · '),
              })),
            ]}
            selectedId={form.currency_code}
            onSelect={(currency_code) => set({ currency_code })}
          />
        )}
        <ChoiceChips
          label={t('mobile.cust2.default_pay')}
          options={['none', 'cash', 'card', 'transfer'] as const}
          selected={form.default_payment_method ?? 'none'}
          onSelect={(method) => set({ default_payment_method: method === 'none' ? null : method })}
          labelOf={(method) => t(`mobile.cust2.pay_${method}`)}
        />
        {priceLists.length > 0 && (
          <SelectField
            captioned
            title={t('mobile.prices.list_label')}
            options={[
              { id: null, label: t('mobile.prices.base') },
              ...priceLists
                .filter((list) => list.active || list.id === form.price_list_id)
                .map((list) => ({ id: list.id, label: list.name })),
            ]}
            selectedId={form.price_list_id}
            onSelect={(price_list_id) => set({ price_list_id })}
          />
        )}
      </FormSection>
      <FormSection
        icon="map-marker-outline"
        title={t('mobile.cust2.sec_place')}
        subtitle={t('mobile.cust2.sec_place_sub')}
      >
        <Field
          label={t('mobile.cust2.address')}
          multiline
          value={form.address}
          onChangeText={(address) => set({ address })}
        />
        {regions.length > 0 && (
          <SelectField
            captioned
            title={t('mobile.cust2.region')}
            placeholder={form.district ?? undefined} // one that the company no longer lists
            options={[
              { id: null, label: t('mobile.cust2.no_region') },
              ...regions.map((name) => ({ id: name, label: name })),
            ]}
            selectedId={form.district}
            onSelect={(district) => set({ district })}
          />
        )}
        {agents.length > 0 && (
          <SelectField
            captioned
            title={t('mobile.cust2.expeditor')}
            options={[
              { id: null, label: t('mobile.cust2.unassigned') },
              ...agents.map((agent) => ({ id: agent.id, label: agent.name })),
            ]}
            selectedId={form.expeditor_id}
            onSelect={(expeditor_id) => set({ expeditor_id })}
          />
        )}
        {keepsDeposits && (
          <ToggleRow
            title={t('mobile.cust2.deposit')}
            subtitle={t('mobile.cust2.deposit_sub')}
            value={form.works_with_deposit}
            onChange={(works_with_deposit) => set({ works_with_deposit })}
          />
        )}
      </FormSection>
      {(!hidden('field.notes') || record.data?.notes) && (
        <FormSection icon="note-text-outline" title={t('mobile.customers_form.notes')}>
          <Field
            accessibilityLabel={t('mobile.customers_form.notes')}
            multiline
            placeholder={t('mobile.mgmt.notes_placeholder')}
            value={form.notes}
            onChangeText={(notes) => set({ notes })}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}

/**
 * Sections hold no state. They get the draft of `CustomerForm` and send back just the keys they
 * change, so one section cannot overwrite the fields of another.
 */
type SectionProps = { form: CustomerDraft; set: (change: Partial<CustomerDraft>) => void };

/**
 * Text goes into the draft exactly as typed, a half-written birthday included, so that typing is
 * never interrupted; checking waits for `faultOf` in `save`. The email turns off capitals and
 * correction because the keyboard would otherwise alter the address.
 */
function ContactSection({ form, set }: SectionProps) {
  const { t } = useTranslation();
  return (
    <FormSection
      icon="account-outline"
      title={t('mobile.mgmt.sec_contact')}
      subtitle={t('mobile.mgmt.sec_contact_sub')}
    >
      <Field
        label={t('mobile.customers_form.name')}
        required
        autoCapitalize="words"
        placeholder={t('mobile.mgmt.name_placeholder')}
        value={form.name}
        onChangeText={(name) => set({ name })}
      />
      <Field
        label={t('mobile.customers_form.phone')}
        required
        keyboardType="phone-pad"
        autoCorrect={false}
        value={form.phone}
        onChangeText={(phone) => set({ phone })}
      />
      <Field
        label={t('mobile.cust2.email')}
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        value={form.email}
        onChangeText={(email) => set({ email })}
      />
      <Field
        label={t('mobile.cust2.birthday')}
        placeholder="31.12.1990"
        keyboardType="phone-pad"
        value={form.birthday}
        onChangeText={(birthday) => set({ birthday })}
      />
    </FormSection>
  );
}

/**
 * Archiving is not among the statuses offered; `setCustomerArchived` does that with a call of its
 * own. The status list is written out as plain strings, hence the cast in `onSelect`: the compiler
 * will not notice an option that the draft's type does not know.
 */
function LoyaltySection({ form, set }: SectionProps) {
  const { t } = useTranslation();
  // One labeller names both the tiers and the statuses, so a value added to either needs a label
  // there.
  const statusLabel = useStatusLabel();
  return (
    <FormSection icon="star-outline" title={t('mobile.mgmt.sec_loyalty')} subtitle={t('mobile.mgmt.sec_loyalty_sub')}>
      <ChoiceChips
        label={t('mobile.customers_form.tier')}
        options={TIERS}
        selected={form.tier}
        onSelect={(tier) => set({ tier })}
        labelOf={statusLabel}
      />
      <ChoiceChips
        label={t('mobile.customers_form.status')}
        options={['active', 'inactive', 'blocked']}
        selected={form.status}
        onSelect={(status) => set({ status: status as CustomerDraft['status'] })}
        labelOf={statusLabel}
      />
      <ToggleRow
        title={t('mobile.cust2.consent')}
        subtitle={t('mobile.cust2.consent_sub')}
        value={form.consent_marketing}
        onChange={(consent_marketing) => set({ consent_marketing })}
      />
    </FormSection>
  );
}
