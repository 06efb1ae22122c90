import { useTranslation } from 'react-i18next';
import { fetchLocations } from '@/core/company/places';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { RecordForm } from '@/ui/listRecordForm';
import { useFresh } from '@/ui/useFresh';
import { type BranchType, fetchBranchTypes, saveBranchType } from '../branchTypes';
import { fetchRegions, type Region, saveRegion } from '../regions';
import { type CashRegister, deleteRegister, fetchRegisters, saveRegister } from '../registers';

/** What these lists have in common. */
function useWords() {
  const { t } = useTranslation();
  return {
    saveLabel: t('mobile.admin_lists.save'),
    check: ({ name }: { name: string }) => (name.trim() ? null : t('mobile.admin_lists.err_name')),
  };
}

type NameProps = { value: string; onChangeText: (name: string) => void; maxLength: number; placeholder?: string };
function Name(field: NameProps) {
  const { t } = useTranslation();
  return <Field required label={t('mobile.admin_lists.name')} {...field} />;
}

type ActiveProps = { value: boolean; onChange: (active: boolean) => void };
function Active(toggle: ActiveProps) {
  const { t } = useTranslation();
  return <ToggleRow title={t('mobile.admin_lists.active')} {...toggle} />;
}

/** A new region, or the one of this name. */
export function RegionForm({ name: was }: { name?: string }) {
  const { t } = useTranslation();
  return (
    <RecordForm
      {...useWords()}
      home="/manage/admin/regions"
      id={was}
      list={async () => (await fetchRegions()).map((region) => ({ ...region, id: region.name }))}
      opensAnyway
      toForm={({ name, area_description, active }: Region) => ({ name, area: area_description ?? '', active })}
      start={{ name: was ?? '', area: '', active: true }}
      save={({ name, area, active }) =>
        saveRegion(was, { name: name.trim(), area_description: area.trim() || null, active })
      }
    >
      {(form, set) => (
        <FormSection
          icon="map-outline"
          title={t('mobile.admin_lists.region')}
          subtitle={t('mobile.admin_lists.region_sub')}
        >
          <Name maxLength={40} value={form.name} onChangeText={(name) => set({ name })} />
          <Field
            multiline
            label={t('mobile.admin_lists.area')}
            placeholder={t('mobile.admin_lists.area_ph')}
            maxLength={1000}
            value={form.area}
            onChangeText={(area) => set({ area })}
          />
          {was !== undefined && <Active value={form.active} onChange={(active) => set({ active })} />}
        </FormSection>
      )}
    </RecordForm>
  );
}

export function BranchTypeForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  return (
    <RecordForm
      {...useWords()}
      home="/manage/admin/branch-types"
      id={id}
      list={fetchBranchTypes}
      opensAnyway
      toForm={({ name, active }: BranchType) => ({ name, active })}
      start={{ name: '', active: true }}
      save={({ name, active }) => saveBranchType(id, { name: name.trim(), active })}
    >
      {(form, set) => (
        <FormSection
          icon="store-cog-outline"
          title={t('mobile.admin_lists.branch_type')}
          subtitle={t('mobile.admin_lists.branch_type_sub')}
        >
          <Name maxLength={60} value={form.name} onChangeText={(name) => set({ name })} />
          {id && <Active value={form.active} onChange={(active) => set({ active })} />}
        </FormSection>
      )}
    </RecordForm>
  );
}

export function RegisterForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const places = useFresh(fetchLocations, { focus: false });
  const none = t('mobile.admin_lists.no_store');
  const stores = (places.data ?? []).filter(({ active }) => active).map(({ id, name }) => ({ id, label: name }));
  return (
    <RecordForm
      {...useWords()}
      home="/manage/admin/registers"
      id={id}
      list={fetchRegisters}
      opensAnyway
      toForm={({ name, location_id, pos_locked, active }: CashRegister) => ({ name, location_id, pos_locked, active })}
      start={{ name: '', location_id: null as string | null, pos_locked: false, active: true }}
      save={(form) => saveRegister(id, { ...form, name: form.name.trim() })}
      remove={{
        title: ({ name }) => t('mobile.admin_lists.register_delete_q', { name }),
        message: t('mobile.admin_lists.delete_body'),
        yes: t('mobile.admin_lists.delete'),
        no: t('mobile.admin_lists.no'),
        run: deleteRegister,
      }}
    >
      {(form, set) => (
        <FormSection
          icon="cash-register"
          title={t('mobile.admin_lists.register')}
          subtitle={t('mobile.admin_lists.register_sub')}
        >
          <Name
            maxLength={120}
            placeholder={t('mobile.admin_lists.register_ph')}
            value={form.name}
            onChangeText={(name) => set({ name })}
          />
          <ListField
            list={places}
            captioned
            title={t('mobile.admin_lists.store')}
            icon="storefront-outline"
            placeholder={none}
            options={[{ id: null, label: none }, ...stores]}
            selectedId={form.location_id}
            onSelect={(location_id) => set({ location_id })}
          />
          <ToggleRow
            title={t('mobile.admin_lists.pos_locked')}
            subtitle={t('mobile.admin_lists.pos_locked_sub')}
            value={form.pos_locked}
            onChange={(pos_locked) => set({ pos_locked })}
          />
          {id && <Active value={form.active} onChange={(active) => set({ active })} />}
        </FormSection>
      )}
    </RecordForm>
  );
}
