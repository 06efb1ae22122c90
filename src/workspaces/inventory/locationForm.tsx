import { useTranslation } from 'react-i18next';
import { deleteLocation, fetchLocations, type StockLocation, saveLocation } from '@/core/company/places';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { RecordForm } from '@/ui/listRecordForm';

/** Latin capitals and digits; the plain rules of capitals, whatever the language: "main" is "MAIN" in Azerbaijani, too. */
export const placeCode = (text: string): string =>
  text
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 8);

const toForm = ({ name, code, active }: StockLocation) => ({ name, code: code ?? '', active });
const EMPTY = { name: '', code: '', active: true };

/** A new place, or the one with this id. */
export function LocationForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  return (
    <RecordForm
      home="/manage/inventory/locations"
      id={id}
      list={fetchLocations}
      toForm={toForm}
      start={EMPTY}
      check={({ name }) => (name.trim() ? null : t('mobile.locations_form.required_name'))}
      save={({ name, code, active }) => saveLocation(id, { name: name.trim(), code: code || null, active })}
      saveLabel={t('mobile.locations_form.save')}
      remove={{
        title: () => t('mobile.locations_form.delete_confirm_title'),
        message: t('mobile.locations_form.delete_confirm_message'),
        yes: t('mobile.locations_form.delete'),
        no: t('mobile.locations_form.cancel'),
        run: deleteLocation,
      }}
    >
      {(form, set) => (
        <>
          <FormSection
            icon="storefront-outline"
            title={t('mobile.mgmt.sec_location')}
            subtitle={t('mobile.mgmt.sec_location_sub')}
          >
            <Field
              label={t('mobile.locations_form.name')}
              required
              autoCapitalize="sentences"
              placeholder={t('mobile.mgmt.location_placeholder')}
              value={form.name}
              onChangeText={(name) => set({ name })}
            />
            <Field
              label={t('mobile.locations_form.code')}
              autoCapitalize="characters"
              autoCorrect={false}
              placeholder="MAIN"
              helper={t('mobile.mgmt.location_code_help')}
              value={form.code}
              onChangeText={(text) => set({ code: placeCode(text) })}
            />
          </FormSection>
          {id && (
            <FormSection
              icon="cog-outline"
              title={t('mobile.mgmt.status')}
              subtitle={t('mobile.mgmt.location_status_sub')}
            >
              <ToggleRow
                title={t('mobile.locations_form.active')}
                subtitle={t('mobile.mgmt.location_active_sub')}
                value={form.active}
                onChange={(active) => set({ active })}
              />
            </FormSection>
          )}
        </>
      )}
    </RecordForm>
  );
}
