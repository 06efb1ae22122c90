import { useTranslation } from 'react-i18next';
import { deleteLocation, fetchLocation, type StockLocation, saveLocation } from '@/core/company/places';
import { ask } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';

/** Latin capitals and digits; the plain rules of capitals, whatever the language: "main" is "MAIN" in Azerbaijani, too. */
export const placeCode = (text: string): string =>
  text
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 8);

const toForm = ({ name, code, active }: StockLocation) => ({ name, code: code ?? '', active });
const EMPTY = { name: '', code: '', active: true };
const actionError = (e: unknown, name: string) =>
  errorText(e, { none: name === 'delete' ? 'mobile.mgmt.delete_failed' : 'mobile.mgmt.save_failed' });

/** A new place, or the one with this id. */
export function LocationForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/locations');
  const place = useFresh(id ? async () => ({ found: await fetchLocation(id) }) : null, { focus: false });
  const { busy, error, setError, run } = useAction(actionError);
  const { form, set } = useFill(place.data?.found ?? null, toForm, EMPTY);
  if (id && !place.data) return <PageState error={place.error} onRetry={async () => place.reload()} />;

  const missing = id !== undefined && !place.data?.found;
  const save = () => {
    const name = form.name.trim();
    if (!name) return setError(t('mobile.locations_form.required_name'));
    return run('save', async () => {
      await saveLocation(id, { name, code: form.code || null, active: form.active });
      close();
    });
  };
  const remove = async (id: string) => {
    const sure = await ask({
      title: t('mobile.locations_form.delete_confirm_title'),
      message: t('mobile.locations_form.delete_confirm_message'),
      yes: t('mobile.locations_form.delete'),
      no: t('mobile.locations_form.cancel'),
      danger: true,
    });
    if (!sure) return;
    await run('delete', async () => {
      await deleteLocation(id);
      close();
    });
  };
  const locked = busy !== null;
  return (
    <FormScreen
      saveLabel={t('mobile.locations_form.save')}
      onSave={save}
      saving={busy === 'save'}
      disabled={missing}
      error={missing ? t('mobile.mgmt.load_failed') : error}
      onDelete={id && !missing ? () => remove(id) : undefined}
      deleteLabel={t('mobile.locations_form.delete')}
    >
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
          editable={!locked}
        />
        <Field
          label={t('mobile.locations_form.code')}
          autoCapitalize="characters"
          autoCorrect={false}
          placeholder="MAIN"
          helper={t('mobile.mgmt.location_code_help')}
          value={form.code}
          onChangeText={(text) => set({ code: placeCode(text) })}
          editable={!locked}
        />
      </FormSection>
      {id && (
        <FormSection icon="cog-outline" title={t('mobile.mgmt.status')} subtitle={t('mobile.mgmt.location_status_sub')}>
          <ToggleRow
            title={t('mobile.locations_form.active')}
            subtitle={t('mobile.mgmt.location_active_sub')}
            value={form.active}
            onChange={(active) => set({ active })}
            disabled={locked}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}
