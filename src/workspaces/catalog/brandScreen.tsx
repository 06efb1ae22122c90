import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { createBrand, fetchBrands, fetchSupplierOptions, updateBrand } from '@/core/catalog';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { type Brand, type BrandForm, brandBody, brandForm, countryCode, emptyBrand } from './brands';
import { errText } from './errors';
import { Pick } from './product/fields';

const whyNot = errText('brands');

/** A new brand, or the one with this id. */
export function BrandScreen({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/brands');
  const writes = useAuthStore((session) => hasPerm(session.claims, 'catalog.write'));
  const brands = useFresh(() => fetchBrands<Brand>(), { question: id, focus: false, errorText: whyNot });
  const { data: suppliers } = useFresh(fetchSupplierOptions, { focus: false });
  const { busy, error, run } = useAction(whyNot);
  const brand = id ? brands.data?.find((one) => one.id === id) : undefined;
  const { form, set } = useFill<Brand, BrandForm>(brand ?? null, brandForm, emptyBrand);
  if (id && !brands.data) return <PageState error={brands.error} onRetry={() => brands.reload()} />;

  const send = (change: Partial<BrandForm> = {}) =>
    run('save', async () => {
      const body = brandBody({ ...form, ...change });
      await (brand ? updateBrand(brand, body) : createBrand(body));
      close();
    });
  const deactivate = async () => {
    const sure = await ask({
      title: t('mobile.inv2.brands.deactivate_title'),
      message: t('mobile.inv2.brands.deactivate_msg'),
      yes: t('mobile.inv2.brands.deactivate'),
      danger: true,
    });
    if (sure) await send({ status: 'inactive' });
  };
  const missing = id !== undefined && !brand;
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={() => send()}
      saving={busy !== null}
      disabled={!writes || !form.name.trim() || missing}
      error={error ?? (missing ? t('mobile.mgmt.load_failed') : writes ? null : t('mobile.inv2.no_permission'))}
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
        <FieldLabel>{t('mobile.inv2.brands.status')}</FieldLabel>
        <ChoiceChips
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
            ...(brands.data ?? []).filter((one) => one.id !== id).map((one) => ({ id: one.id, label: one.name })),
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
