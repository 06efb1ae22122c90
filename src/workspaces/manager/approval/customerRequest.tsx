import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { openInMaps, toLatLng } from '@/core/position';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined, NONE } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFill } from '@/ui/useFill';
import { BAKU_DISTRICTS } from '@/workspaces/customers/districts';
import { PAYMENT_TERMS, type PaymentTerms } from '@/workspaces/customers/records';
import {
  approveCustomerRequest,
  type CustomerRequest,
  type Duplicate,
  fetchCustomerRequest,
  rejectCustomerRequest,
} from '@/workspaces/customers/requests';
import { type Acts, DecisionForm, Loaded, useDecision } from './decision';
import { changedFields, FIELDS, type RequestForm } from './rules';

const EMPTY = Object.fromEntries(FIELDS.map((name) => [name, ''])) as RequestForm;
const formOf = (request: CustomerRequest) =>
  Object.fromEntries(FIELDS.map((name) => [name, request[name] ?? ''])) as RequestForm;
const DISTRICTS = [{ id: '', label: NONE }, ...BAKU_DISTRICTS.map((one) => ({ id: one, label: one }))];

const duplicateText = ({ name, phone, reasons }: Duplicate) =>
  `${joined(name || phone, phone)} — ${reasons.map((code) => codeText('custreq.reason.', code)).join(', ')}`;

export const CustomerRequestDecision = ({ id }: { id: string }) => (
  <Loaded
    load={() => fetchCustomerRequest(id)}
    terms={formOf}
    isDecided={({ status }) => status !== 'pending'}
    textKeys={(code) => (code === 'duplicate_phone' ? ['mobile.mgr.ap_dup_phone'] : [])}
  >
    {(request, acts) => <Decision request={request} acts={acts} />}
  </Loaded>
);

/** A new customer whom an agent has proposed. What is wrong in the request is corrected here. */
function Decision({ request, acts }: { request: CustomerRequest; acts: Acts }) {
  const { t } = useTranslation();
  const decision = useDecision(acts, request.doc_no || t('mobile.mgr.ap_customer'));
  const { form, set, showMine } = useFill(request, formOf, EMPTY, false, { yields: true });
  const [terms, setTerms] = useState<PaymentTerms>('cash');
  const { id, name, note, requested_by_name } = request;
  const at = toLatLng(request.latitude, request.longitude);
  const duplicates = request.possible_duplicates ?? [];
  const field = (key: keyof RequestForm, more: object = {}) => (
    <Field
      label={t(`custreq.f.${key as 'name'}`)}
      value={form[key]}
      onChangeText={(text) => set({ [key]: text })}
      {...more}
    />
  );
  return (
    <DecisionForm
      decision={{ ...decision, showMine }}
      approveLabel={t('custreq.confirm_approve')}
      approve={() => approveCustomerRequest(id, { payment_terms: terms, ...changedFields(request, form) })}
      reject={(reason) => rejectCustomerRequest(id, reason)}
    >
      <Text style={kit.muted}>
        {joined(
          requested_by_name && t('custreq.requested_by', { name: requested_by_name }),
          fmtDate(request.requested_at),
        )}
      </Text>
      {duplicates.length > 0 && (
        <Notice tone="orange" icon="account-alert-outline" text={t('custreq.dup_warning')}>
          {duplicates.map((one) => (
            <Text key={one.id} style={kit.text}>
              {duplicateText(one)}
            </Text>
          ))}
        </Notice>
      )}
      <FormSection icon="storefront-outline" title={t('mobile.field.cr_business')}>
        {field('name', { required: true })}
        {field('phone', { required: true, keyboardType: 'phone-pad' })}
        {field('contact_person')}
        {field('tax_id')}
        {field('address')}
        <SelectField
          captioned
          icon="map-outline"
          title={t('customers.district')}
          placeholder={NONE}
          options={DISTRICTS}
          selectedId={form.district}
          onSelect={(district) => set({ district: district ?? '' })}
        />
        {at && (
          <Button
            leads
            look="soft"
            icon="map-marker-outline"
            label={t('custreq.map')}
            onPress={() => openInMaps(at, name)}
          />
        )}
        <Pair stacked none="hide" label={t('custreq.note')} value={note} />
      </FormSection>
      <FormSection icon="cash-clock" title={t('mobile.customers_form.payment_terms')}>
        <ChipSet
          options={PAYMENT_TERMS}
          value={terms}
          onChange={setTerms}
          labelOf={(one) => t(`mobile.mgmt.terms_${one}`)}
        />
      </FormSection>
    </DecisionForm>
  );
}
