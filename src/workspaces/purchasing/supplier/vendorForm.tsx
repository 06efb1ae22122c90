import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { orNull } from '@/ui/orNull';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { fetchSupplier, PAYMENT_TERMS, type SupplierPayload, type SupplierProfile, saveSupplier } from '../suppliers';

const START = {
  name: '',
  phone: '+994',
  contact_person: '',
  voen: '',
  address: '',
  notes: '',
  payment_terms: 'cash',
  active: true,
};
type Form = typeof START;

const formOf = (vendor: SupplierProfile): Form => ({
  name: vendor.name,
  phone: vendor.phone ?? '',
  contact_person: vendor.contact_person ?? '',
  voen: vendor.voen ?? '',
  address: vendor.address ?? '',
  notes: vendor.notes ?? '',
  payment_terms: vendor.payment_terms || 'cash',
  active: vendor.status === 'active',
});
const bodyOf = ({ active, payment_terms, name, phone, ...rest }: Form): SupplierPayload => {
  return {
    name: name.trim(),
    phone: phone.trim(),
    contact_person: orNull(rest.contact_person),
    voen: orNull(rest.voen),
    address: orNull(rest.address),
    notes: orNull(rest.notes),
    payment_terms,
    status: active ? 'active' : 'inactive',
  };
};

/** Writes down a vendor, or changes one. */
export function VendorForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/purchasing/vendors');
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'vendors.write'));
  const vendor = useForm(id ? () => fetchSupplier(id) : null, formOf, START);
  const { form, set } = vendor;

  const save = () => {
    if (!form.name.trim()) return vendor.refuse(t('mobile.vendors_form.required_name'));
    if (!form.phone.trim()) return vendor.refuse(t('mobile.vendors_form.required_phone'));
    return vendor.act('save', () => saveSupplier(id, bodyOf(form)), close);
  };
  return (
    <FormScreen saveLabel={t('mobile.vendors_form.save')} onSave={save} record={vendor} disabled={!writes}>
      <FormSection icon="truck-outline" title={t('mobile.mgmt.sec_vendor')} subtitle={t('mobile.mgmt.sec_vendor_sub')}>
        <Field
          label={t('mobile.vendors_form.name')}
          required
          value={form.name}
          onChangeText={(name) => set({ name })}
          placeholder={t('mobile.mgmt.company_placeholder')}
          autoCapitalize="words"
        />
        <Field
          label={t('mobile.vendors_form.voen')}
          value={form.voen}
          onChangeText={(voen) => set({ voen })}
          autoCapitalize="none"
          keyboardType="number-pad"
        />
      </FormSection>
      <FormSection
        icon="phone-outline"
        title={t('mobile.mgmt.sec_contact')}
        subtitle={t('mobile.mgmt.sec_contact_sub')}
      >
        <Field
          label={t('mobile.vendors_form.phone')}
          required
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
          keyboardType="phone-pad"
          autoCorrect={false}
        />
        <Field
          label={t('mobile.vendors_form.contact_person')}
          value={form.contact_person}
          onChangeText={(contact_person) => set({ contact_person })}
          autoCapitalize="words"
        />
        <Field
          label={t('mobile.vendors_form.address')}
          value={form.address}
          onChangeText={(address) => set({ address })}
        />
      </FormSection>
      <FormSection
        icon="credit-card-outline"
        title={t('mobile.vendors_form.payment_terms')}
        subtitle={t('mobile.mgmt.sec_terms_sub')}
      >
        <ChoiceChips<string>
          options={PAYMENT_TERMS}
          selected={form.payment_terms}
          onSelect={(payment_terms) => set({ payment_terms })}
          labelOf={(code) => codeText('mobile.mgmt.terms_', code)}
        />
      </FormSection>
      <FormSection icon="note-text-outline" title={t('mobile.vendors_form.notes')}>
        <Field
          accessibilityLabel={t('mobile.vendors_form.notes')}
          value={form.notes}
          onChangeText={(notes) => set({ notes })}
          placeholder={t('mobile.mgmt.notes_placeholder')}
          multiline
        />
      </FormSection>
      <FormSection icon="cog-outline" title={t('mobile.mgmt.status')} subtitle={t('mobile.mgmt.vendor_status_sub')}>
        <ToggleRow
          title={t('mobile.vendors_form.active')}
          subtitle={t('mobile.mgmt.vendor_active_sub')}
          value={form.active}
          onChange={(active) => set({ active })}
        />
      </FormSection>
    </FormScreen>
  );
}
