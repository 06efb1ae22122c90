import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { createBrand, fetchBrands, fetchSupplierOptions, updateBrand } from '@/core/catalog';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { type Brand, type BrandForm, brandBody, brandForm, countryCode, emptyBrand } from './brands';
import { errText } from './errors';
import { Pick } from './product/fields';

const whyNot = errText('brands');

/** A new brand, or the one with this id. */
export function BrandScreen({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/brands');
  const writes = useAuthStore((session) => hasPerm(session.claims, 'catalog.write'));
  const { data: brands } = useFresh(() => fetchBrands<Brand>(), { focus: false });
  const { data: suppliers } = useFresh(fetchSupplierOptions, { focus: false });
  const record = useForm<Brand, BrandForm>(
    id ? () => fromList(fetchBrands<Brand>(), id) : null,
    brandForm,
    emptyBrand,
    { errorText: whyNot },
  );
  const { data: brand, form, set } = record;
  const send = (change: Partial<BrandForm> = {}) =>
    record.act(
      'save',
      async (now) => {
        const body = brandBody({ ...form, ...change });
        await (now ? updateBrand(now, body) : createBrand(body));
      },
      close,
    );
  const deactivate = async () => {
    const sure = await ask({
      title: t('mobile.inv2.brands.deactivate_title'),
      message: t('mobile.inv2.brands.deactivate_msg'),
      yes: t('mobile.inv2.brands.deactivate'),
      danger: true,
    });
    if (sure) await send({ status: 'inactive' });
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={() => send()}
      record={record}
      disabled={!writes || !form.name.trim()}
      error={writes ? null : t('mobile.inv2.no_permission')}
      onDelete={writes && brand?.status === 'active' ? deactivate : undefined}
      deleteLabel={t('mobile.inv2.brands.deactivate')}
      deleteIcon="cancel"
    >
      <FormSection icon="certificate-outline" title={t('mobile.inv2.brands.main')}>
        <Field
          label={t('mobile.inv2.brands.name')}
          required
          autoCapitalize="words"
          maxLength={120}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <Field
          label={t('mobile.inv2.brands.code')}
          autoCapitalize="characters"
          autoCorrect={false}
          placeholder="BRD-001"
          maxLength={40}
          helper={t('mobile.inv2.brands.code_hint')}
          value={form.code ?? ''}
          onChangeText={(code) => set({ code: code.toUpperCase() })}
        />
        <Field
          label={t('mobile.inv2.brands.description')}
          multiline
          value={form.description ?? ''}
          onChangeText={(description) => set({ description })}
        />
        <ChoiceChips
          label={t('mobile.inv2.brands.status')}
          options={['active', 'inactive'] as const}
          selected={form.status}
          onSelect={(status) => set({ status })}
          labelOf={(status) => t(`mobile.inv2.brands.status_${status}`)}
        />
      </FormSection>
      <FormSection icon="sitemap-outline" title={t('mobile.inv2.brands.links')}>
        <Field
          label={t('mobile.inv2.brands.country')}
          autoCapitalize="characters"
          placeholder="AZ"
          helper={t('mobile.inv2.brands.country_hint')}
          value={form.country_of_origin ?? ''}
          onChangeText={(typed) => set({ country_of_origin: countryCode(typed) })}
        />
        <Pick
          label={t('mobile.inv2.brands.parent')}
          value={form.parent_brand_id}
          onChange={(parent_brand_id) => set({ parent_brand_id })}
          options={[
            { id: null, label: t('mobile.inv2.brands.no_parent') },
            ...(brands ?? []).filter((one) => one.id !== id).map((one) => ({ id: one.id, label: one.name })),
          ]}
        />
        <Text style={kit.muted}>{t('mobile.inv2.brands.parent_hint')}</Text>
        <Pick
          label={t('mobile.inv2.brands.default_supplier')}
          value={form.default_supplier_id}
          onChange={(default_supplier_id) => set({ default_supplier_id })}
          options={[
            { id: null, label: t('mobile.inv2.brands.no_supplier') },
            ...(suppliers ?? []).map((one) => ({ id: one.id, label: one.name })),
          ]}
        />
        <Text style={kit.muted}>{t('mobile.inv2.brands.default_supplier_hint')}</Text>
        <ToggleRow
          title={t('mobile.inv2.brands.ecommerce_visible')}
          value={form.ecommerce_visible}
          onChange={(ecommerce_visible) => set({ ecommerce_visible })}
        />
      </FormSection>
      {brand && (
        <Text style={kit.muted}>
          {t('mobile.inv2.brands.audit', {
            created: fmtDateTime(brand.created_at),
            updated: fmtDateTime(brand.updated_at),
          })}
        </Text>
      )}
    </FormScreen>
  );
}
