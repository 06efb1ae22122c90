import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { fetchSupplier, PAYMENT_TERMS, type SupplierPayload, type SupplierProfile, saveSupplier } from '../suppliers';

const START = {
  ...{ name: '', phone: '+994', contact_person: '', voen: '', address: '', notes: '' },
  ...{ payment_terms: 'cash', active: true },
};
type Form = typeof START;

const formOf = (vendor: SupplierProfile): Form => ({
  ...{ name: vendor.name, phone: vendor.phone ?? '', contact_person: vendor.contact_person ?? '' },
  ...{ voen: vendor.voen ?? '', address: vendor.address ?? '', notes: vendor.notes ?? '' },
  ...{ payment_terms: vendor.payment_terms || 'cash', active: vendor.status === 'active' },
});
const bodyOf = ({ active, payment_terms, name, phone, ...rest }: Form): SupplierPayload => {
  const orNull = (text: string) => text.trim() || null;
  return {
    ...{ name: name.trim(), phone: phone.trim(), contact_person: orNull(rest.contact_person) },
    ...{ voen: orNull(rest.voen), address: orNull(rest.address), notes: orNull(rest.notes) },
    ...{ payment_terms, status: active ? 'active' : 'inactive' },
  };
};

/** Writes down a vendor, or changes one. */
export function VendorForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/purchasing/vendors');
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'vendors.write'));
  const { data, error: unread, reload } = useFresh(id ? () => fetchSupplier(id) : null, { focus: false });
  const { form, set } = useFill(data, formOf, START);
  const { busy, error, setError, run } = useAction();
  if (id && !data) return <PageState error={unread} onRetry={reload} />; // an empty form would wipe the vendor out

  const save = async () => {
    if (!form.name.trim()) return setError(t('mobile.vendors_form.required_name'));
    if (!form.phone.trim()) return setError(t('mobile.vendors_form.required_phone'));
    await run('save', async () => {
      await saveSupplier(id, bodyOf(form));
      close();
    });
  };
  const off = busy !== null;
  return (
    <FormScreen saveLabel={t('mobile.vendors_form.save')} onSave={save} saving={off} disabled={!writes} error={error}>
      <FormSection icon="truck-outline" title={t('mobile.mgmt.sec_vendor')} subtitle={t('mobile.mgmt.sec_vendor_sub')}>
        <Field
          label={t('mobile.vendors_form.name')}
          required
          value={form.name}
          onChangeText={(name) => set({ name })}
          placeholder={t('mobile.mgmt.company_placeholder')}
          autoCapitalize="words"
          editable={!off}
        />
        <Field
          label={t('mobile.vendors_form.voen')}
          value={form.voen}
          onChangeText={(voen) => set({ voen })}
          autoCapitalize="none"
          keyboardType="number-pad"
          editable={!off}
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
          editable={!off}
        />
        <Field
          label={t('mobile.vendors_form.contact_person')}
          value={form.contact_person}
          onChangeText={(contact_person) => set({ contact_person })}
          autoCapitalize="words"
          editable={!off}
        />
        <Field
          label={t('mobile.vendors_form.address')}
          value={form.address}
          onChangeText={(address) => set({ address })}
          editable={!off}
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
          disabled={off}
        />
      </FormSection>
      <FormSection icon="note-text-outline" title={t('mobile.vendors_form.notes')}>
        <Field
          accessibilityLabel={t('mobile.vendors_form.notes')}
          value={form.notes}
          onChangeText={(notes) => set({ notes })}
          placeholder={t('mobile.mgmt.notes_placeholder')}
          multiline
          editable={!off}
        />
      </FormSection>
      <FormSection icon="cog-outline" title={t('mobile.mgmt.status')} subtitle={t('mobile.mgmt.vendor_status_sub')}>
        <ToggleRow
          title={t('mobile.vendors_form.active')}
          subtitle={t('mobile.mgmt.vendor_active_sub')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={off}
        />
      </FormSection>
    </FormScreen>
  );
}
