import { useTranslation } from 'react-i18next';
import { deleteUom, fetchUoms, saveUom, type Uom } from '@/core/company/units';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { RecordForm } from '@/ui/listRecordForm';

const toForm = ({ code, name_az, name_ru, active, allows_decimal }: Uom) => ({
  code,
  name_az: name_az ?? '',
  name_ru: name_ru ?? '',
  active,
  allows_decimal: allows_decimal ?? true,
});

export function UnitForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  return (
    <RecordForm
      home="/manage/admin/units"
      id={id}
      list={fetchUoms}
      toForm={toForm}
      start={{ code: '', name_az: '', name_ru: '', active: true, allows_decimal: true }}
      check={({ code, name_az }) =>
        !code.trim()
          ? t('mobile.units_form.required_code')
          : !name_az.trim()
            ? t('mobile.units_form.required_name')
            : null
      }
      save={({ code, name_az, name_ru, ...flags }) =>
        saveUom(id, { ...flags, code: code.trim(), name_az: name_az.trim(), name_ru: name_ru.trim() || null })
      }
      saveLabel={t('mobile.units_form.save')}
      remove={{
        title: () => t('mobile.units_form.delete_confirm_title'),
        message: t('mobile.units_form.delete_confirm_message'),
        yes: t('mobile.units_form.delete'),
        no: t('mobile.units_form.cancel'),
        run: deleteUom,
      }}
    >
      {(form, set) => (
        <>
          <FormSection icon="ruler" title={t('mobile.mgmt.sec_unit')} subtitle={t('mobile.mgmt.sec_unit_sub')}>
            <Field
              required
              label={t('mobile.units_form.code')}
              placeholder="kg"
              maxLength={20}
              autoCapitalize="none"
              autoCorrect={false}
              value={form.code}
              onChangeText={(code) => set({ code })}
            />
            <Field
              required
              label={t('mobile.units_form.name_az')}
              value={form.name_az}
              onChangeText={(name_az) => set({ name_az })}
            />
            <Field
              label={t('mobile.units_form.name_ru')}
              value={form.name_ru}
              onChangeText={(name_ru) => set({ name_ru })}
            />
          </FormSection>
          <FormSection icon="cog-outline" title={t('mobile.mgmt.settings')}>
            <ToggleRow
              title={t('mobile.units_form.allows_decimal')}
              subtitle={t('mobile.mgmt.unit_decimal_sub')}
              value={form.allows_decimal}
              onChange={(allows_decimal) => set({ allows_decimal })}
            />
            <ToggleRow
              title={t('mobile.units_form.active')}
              subtitle={t('mobile.mgmt.unit_active_sub')}
              value={form.active}
              onChange={(active) => set({ active })}
            />
          </FormSection>
        </>
      )}
    </RecordForm>
  );
}
