/*
 * Edits the company-wide settings in one long form whose sections depend on the tenant's modules.
 * Loaded settings pass through toForm into the record, small helper functions tie each field name
 * to a matching control, and toBody turns the form back into a request on save. The server's
 * answer then replaces the record's data and a confirmation is shown until the form is touched
 * again.
 */
import type { ParseKeys } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fetchCurrencies } from '@/core/company/currencies';
import { fetchSettings, updateSettings } from '@/core/company/settings';
import { useFeaturesStore } from '@/core/features';
import { ChoiceChips, Field, FormSection, noAutofill, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DecimalField, DigitField } from '@/ui/numberField';
import { isBadNumber, keepDigits } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import {
  type AmountField,
  amountsOf,
  type ChoiceField,
  type CountField,
  countOf,
  type FlagField,
  START,
  toBody,
  toForm,
} from '@/workspaces/admin/settingsRules';

/**
 * Pulls the short names out of the full translation keys: 'mobile.settings_form.save' gives
 * 'save', and keys of other groups become never and drop out. The infer K step is needed because a
 * conditional type is spread over a union only when it tests a bare type parameter.
 */
type Key = ParseKeys extends infer K ? (K extends `mobile.settings_form.${infer Name}` ? Name : never) : never;
/**
 * Each language is named in itself, so these labels are not translated. The keys are the values
 * stored in primary_language, and their order is the order of the chips.
 */
const LANGUAGES = { az: 'Azərbaycan', ru: 'Русский', en: 'English' };
const ONCE = { focus: false };

export default function SettingsScreen() {
  const { t } = useTranslation();
  // The cast names one real key merely to satisfy the typing of t; the key looked up at run time
  // is the one passed in.
  const text = (key: Key) => t(`mobile.settings_form.${key}` as 'mobile.settings_form.save');
  const modules = useFeaturesStore((switches) => switches.tenantModules);
  // Without a module list every section is shown. Otherwise one match is enough: has('inventory',
  // 'pos') is true for ['pos']. An empty list is still a list, so it hides every section that
  // depends on a module.
  const has = (...some: string[]) => !modules || some.some((module) => modules.includes(module));
  const { data: currencies } = useFresh(fetchCurrencies, ONCE);
  const record = useForm(() => fetchSettings(), toForm, START);
  const { form, set } = record;
  const [saved, setSaved] = useState(false);

  const save = () => {
    // Cleared first, so that an earlier confirmation can't return while this save is running or
    // after it has failed.
    setSaved(false);
    if (!form.name.trim()) return record.refuse(text('required_name'));
    // Amounts are kept as typed text, so they are checked here, before toBody has to convert them.
    if (isBadNumber(...amountsOf(form))) return record.refuse(t('mobile.crm2.bad_number'));
    // The answer is stored before the reset, so the form is not reset against the settings loaded
    // earlier. The saved flag is set only in this follow-up, not when the request starts.
    return record.act(
      'save',
      () => updateSettings(toBody(form)),
      (answer) => {
        record.setData(answer);
        record.reset();
        setSaved(true);
      },
    );
  };

  // The title is a key of this form's translation group, but the subtitle is finished text,
  // because the negative stock switch takes its subtitle from another group.
  const flag = (field: FlagField, title: Key, subtitle?: string) => (
    <ToggleRow title={text(title)} subtitle={subtitle} value={form[field]} onChange={(on) => set({ [field]: on })} />
  );
  // Stores the text exactly as typed, which lets a half-finished value such as '1.' stay in the
  // field until save checks it.
  const amount = (field: AmountField, label: Key, helper?: Key) => (
    <DecimalField
      label={text(label)}
      helper={helper && text(helper)}
      value={String(form[field])}
      onChange={(typed) => set({ [field]: typed })}
    />
  );
  // Unlike amounts, counts go through countOf at every change, and String turns the stored value
  // back into text for the field.
  const count = (field: CountField, label: Key) => (
    <DigitField
      label={text(label)}
      value={String(form[field])}
      onChange={(typed) => set({ [field]: countOf(typed) })}
    />
  );
  const choice = (field: ChoiceField, label: Key, options: readonly string[], nameOf: (value: string) => string) => (
    <ChoiceChips
      label={text(label)}
      options={options}
      selected={form[field]}
      onSelect={(value) => set({ [field]: value })}
      labelOf={nameOf}
    />
  );
  // Returns a labelling function for one group of choices: named('vat_') turns 'simplified' into
  // the text for vat_simplified. The cast switches off key checking, so a new option also needs a
  // translation under its prefix.
  const named = (prefix: string) => (value: string) => text(`${prefix}${value}` as Key);
  // Only an explicit false removes a currency; one with no active value is kept. Until the
  // currencies load the list is empty and the selector is not drawn.
  const usable = (currencies ?? []).filter(({ active }) => active !== false);
  // Hides the confirmation once the form is edited or a save is refused, without having to reset
  // saved in every change handler.
  const done = saved && !record.touched && !record.refusal;
  // Tells whether a return passcode exists, which selects the field's label and hint and decides
  // whether the clear switch is offered. Typing a code turns uncode off, and turning uncode on
  // empties the code, so the form does not ask for a new code and a removal at once. Turning
  // uncode off spreads false, which adds nothing and leaves the code alone.
  const hasCode = record.data?.pos_return_passcode_set;

  // The notice is the first child, and showAt is 0 while it is showing. An empty currency pick is
  // ignored, so the base currency can be replaced but not cleared. The barcode details are hidden
  // while scale_barcode_enabled is off, though their values stay in the form; the label sizes
  // don't depend on that switch.
  return (
    <FormScreen saveLabel={text('save')} onSave={save} record={record} showAt={done ? 0 : null}>
      {done && <Notice tone="green" icon="check-circle-outline" text={text('saved')} />}
      <FormSection icon="domain" title={t('mobile.mgmt.sec_company')} subtitle={t('mobile.mgmt.sec_company_sub')}>
        <Field required label={text('name')} value={form.name} onChangeText={(name) => set({ name })} />
        <DigitField label={text('voen')} value={form.voen} onChange={(voen) => set({ voen: keepDigits(voen, 10) })} />
        {choice('vat_regime', 'vat_regime', ['standard', 'simplified'], named('vat_'))}
        {choice(
          'primary_language',
          'primary_language',
          Object.keys(LANGUAGES),
          (code) => LANGUAGES[code as keyof typeof LANGUAGES],
        )}
        {usable.length > 0 && (
          <SelectField
            captioned
            title={text('base_currency')}
            icon="currency-usd"
            options={usable.map(({ code, symbol }) => ({
              id: code,
              label: [code, symbol].filter(Boolean).join(' · '),
            }))}
            selectedId={form.base_currency_code}
            onSelect={(code) => code && set({ base_currency_code: code })}
          />
        )}
      </FormSection>
      {has('sales') && (
        <FormSection icon="clipboard-check-outline" title={text('sec_orders')} subtitle={text('sec_orders_sub')}>
          {flag('so_approval_normal', 'so_approval_normal', text('so_approval_normal_sub'))}
          {flag('so_approval_expeditor', 'so_approval_expeditor', text('so_approval_expeditor_sub'))}
          {flag('so_approval_portal', 'so_approval_portal', text('so_approval_portal_sub'))}
          {choice('so_default_delivery', 'so_default_delivery', ['pickup', 'expeditor', 'courier'], named('delivery_'))}
          {flag('customer_branches_enabled', 'customer_branches', text('customer_branches_sub'))}
        </FormSection>
      )}
      {has('pos') && (
        <FormSection icon="cash-register" title={text('sec_pos')} subtitle={text('sec_pos_sub')}>
          {amount('pos_discount_max_pct_cashier', 'discount_cashier')}
          {amount('pos_discount_max_pct_manager', 'discount_manager')}
          {flag('pos_cashier_can_return', 'cashier_can_return', text('cashier_can_return_sub'))}
          <DigitField
            {...noAutofill}
            secureTextEntry
            label={text(hasCode ? 'return_passcode_new' : 'return_passcode')}
            helper={text(hasCode ? 'return_passcode_set' : 'return_passcode_hint')}
            value={form.code}
            onChange={(code) => set({ code: keepDigits(code, 8), uncode: false })}
          />
          {hasCode && (
            <ToggleRow
              title={text('return_passcode_clear')}
              value={form.uncode}
              onChange={(uncode) => set({ uncode, ...(uncode && { code: '' }) })}
            />
          )}
        </FormSection>
      )}
      {has('customers') && (
        <FormSection icon="star-outline" title={text('sec_loyalty')} subtitle={text('sec_loyalty_sub')}>
          {amount('loyalty_points_per_azn', 'points_per_azn')}
          {amount('loyalty_points_redeem_rate', 'redeem_rate', 'redeem_rate_hint')}
          {amount('birthday_discount_pct', 'birthday_pct')}
          {count('referral_bonus_points', 'referral_points')}
        </FormSection>
      )}
      {has('inventory') && (
        <FormSection icon="cube-outline" title={t('mobile.modules.inventory')}>
          {flag('allow_negative_stock', 'allow_negative_stock', t('mobile.mgmt.negative_stock_sub'))}
        </FormSection>
      )}
      {has('purchasing') && (
        <FormSection icon="truck-outline" title={text('sec_purchasing')} subtitle={text('sec_purchasing_sub')}>
          {amount('po_min_margin_pct', 'po_min_margin')}
          {amount('po_extras_warn_pct', 'po_extras_warn')}
          {amount('po_price_warn_pct', 'po_price_warn')}
          {choice('purchase_invoice_mode', 'invoice_mode', ['on_receipt', 'invoice_later'], named('invoice_'))}
        </FormSection>
      )}
      {has('inventory', 'pos') && (
        <FormSection icon="scale" title={text('sec_scale')} subtitle={text('sec_scale_sub')}>
          {flag('scale_barcode_enabled', 'scale_enabled')}
          {form.scale_barcode_enabled && (
            <>
              <DigitField
                label={text('scale_prefix')}
                value={form.scale_barcode_prefix}
                onChange={(prefix) => set({ scale_barcode_prefix: keepDigits(prefix, 3) })}
              />
              {count('scale_plu_digits', 'scale_plu_digits')}
              {count('scale_value_digits', 'scale_value_digits')}
              {choice('scale_value_type', 'scale_value_type', ['weight', 'price'], named('scale_type_'))}
              {count('scale_value_divisor', 'scale_divisor')}
            </>
          )}
          {count('label_width_mm', 'label_width')}
          {count('label_height_mm', 'label_height')}
        </FormSection>
      )}
    </FormScreen>
  );
}
