import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchLocations } from '@/core/company/places';
import { DocDateField } from '@/ui/docDate';
import { errorText } from '@/ui/errors';
import { Across, Field, FieldLabel, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { createCount } from '@/workspaces/inventory/counts';

const startError = (e: unknown) => errorText(e, { none: 'mobile.count.couldnt_start' });
const loadError = (e: unknown) => errorText(e, { none: 'mobile.count.couldnt_load_locations' });

const fetchCountable = async () => (await fetchLocations()).filter((place) => place.active && !place.is_damaged_bucket);

export default function StartCountScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const places = useFresh(fetchCountable, { errorText: loadError, focus: false });
  const [form, setForm] = useState({
    place: null as string | null,
    date: '',
    counterName: '',
    zone: '',
    countPlace: '',
  });
  const record = useRecord(null, { errorText: startError });
  const set = (change: Partial<typeof form>) => setForm((now) => ({ ...now, ...change }));
  if (!places.data && !places.error) return <PageState />;

  const options = places.data ?? [];
  const place = options.length === 1 ? options[0].id : form.place;
  const start = () => {
    if (!place) return record.refuse(t('mobile.count.pick_location'));
    const counterName = form.counterName.trim();
    if (!counterName) return record.refuse(t('mobile.count.enter_counter'));
    const { zone, countPlace, date } = form;
    return record.act(
      'start',
      () => createCount(place, { counterName, zone: zone.trim(), countPlace: countPlace.trim(), countDate: date }),
      ({ id }) => leave(() => router.replace(`/manage/inventory/count/${id}`)),
    );
  };
  return (
    <FormScreen
      saveLabel={t('mobile.count.start')}
      onSave={start}
      record={record}
      error={record.refusal ?? (places.data ? null : places.error)}
    >
      <FormSection
        icon="clipboard-check-outline"
        title={t('mobile.inventory.count_new')}
        subtitle={t('mobile.count.intro')}
      >
        <View style={styles.place}>
          <FieldLabel required>{t('mobile.count.location')}</FieldLabel>
          {options.length === 0 ? (
            <Text style={kit.muted}>{t('mobile.count.no_active_locations')}</Text>
          ) : (
            <SelectField
              title={t('mobile.count.select_location')}
              placeholder={t('mobile.count.choose_location')}
              icon="storefront-outline"
              options={options.map(({ id, name, code }) => ({ id, label: joined(name, code) }))}
              selectedId={place ?? undefined}
              onSelect={(id) => set({ place: id })}
            />
          )}
        </View>
        <DocDateField doc="stock_count" value={form.date} onChange={(date) => set({ date })} />
        <Field
          label={t('mobile.count.counter_name')}
          required
          placeholder={t('mobile.count.counter_placeholder')}
          autoCapitalize="words"
          value={form.counterName}
          onChangeText={(counterName) => set({ counterName })}
        />
      </FormSection>
      <FormSection
        icon="map-marker-outline"
        title={t('mobile.mgmt.count_where')}
        subtitle={t('mobile.mgmt.count_where_sub')}
      >
        <Across>
          <Field
            label={t('mobile.count.zone')}
            placeholder={t('mobile.count.zone_placeholder')}
            value={form.zone}
            onChangeText={(zone) => set({ zone })}
          />
          <Field
            label={t('mobile.count.count_place')}
            placeholder={t('mobile.count.place_placeholder')}
            value={form.countPlace}
            onChangeText={(countPlace) => set({ countPlace })}
          />
        </Across>
      </FormSection>
    </FormScreen>
  );
}

const styles = StyleSheet.create({ place: { gap: 6 } });
