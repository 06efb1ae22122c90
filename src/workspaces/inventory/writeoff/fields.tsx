import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text } from 'react-native';
import { fetchAllExpenseCategories } from '@/core/company/expenseCategories';
import { ChipSet } from '@/ui/chipSet';
import { DocDateField } from '@/ui/docDate';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { PlaceField } from '@/ui/placeField';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { fetchWoPlaces, type WriteOff } from '../writeoffs';
import { PERSON_KINDS, type WriteOffFields } from './form';
import { personOptions, usePeople } from './usePeople';

const ONCE = { focus: false };

type Props = {
  doc: WriteOff | null;
  fields: WriteOffFields;
  set: (change: Partial<WriteOffFields>) => void;
  editable: boolean;
};

/** From where the goods go, what for, and for whom. */
export function DocFields({ doc, fields, set, editable }: Props) {
  const { t } = useTranslation();
  const places = useFresh(fetchWoPlaces, ONCE);
  const purposes = useFresh(fetchAllExpenseCategories, ONCE);
  const people = usePeople(fields.kind);
  const offered: { id: string; name: string }[] = places.data ?? [];
  const own = doc && !offered.some(({ id }) => id === doc.location_id);
  const missing = [places, purposes].find((list) => list.error && !list.data);
  const all = purposes.data ?? [];
  const purpose = all.find(({ id }) => id === fields.purpose);
  const options = all
    .filter(({ id, active }) => active || id === fields.purpose)
    .map(({ id, name, account_id }) => ({
      id,
      label: account_id ? name : `${name} (${t('mobile.inv2.wo.no_account_short')})`,
    }));
  return (
    <FormSection icon="file-document-outline" title={t('mobile.inv2.wo.doc_title')}>
      <DocDateField
        doc="stock_writeoff"
        label={t('mobile.inv2.wo.date')}
        value={fields.date}
        onChange={(date) => set({ date })}
        disabled={!editable}
      />
      {editable && missing && (
        <PageState
          inline
          error={missing.error}
          onRetry={() => Promise.all([places, purposes].filter((list) => !list.data).map((list) => list.reload()))}
        />
      )}
      {editable ? (
        <>
          <PlaceField
            title={t('mobile.inv2.wo.warehouse')}
            captioned
            required
            placeholder="—"
            places={own ? [...offered, { id: doc.location_id, name: doc.location_name ?? '—' }] : offered}
            value={fields.place}
            onChange={(place) => set({ place })}
          />
          <SelectField
            title={t('mobile.inv2.wo.purpose')}
            captioned
            required
            placeholder="—"
            options={options}
            selectedId={fields.purpose ?? undefined}
            onSelect={(id) => set({ purpose: id })}
          />
        </>
      ) : (
        <>
          <Pair stacked none="—" label={t('mobile.inv2.wo.warehouse')} value={doc?.location_name} />
          <Pair stacked none="—" label={t('mobile.inv2.wo.purpose')} value={doc?.category_name} />
        </>
      )}
      {doc?.account_code && doc.category_id === fields.purpose && (
        <Text style={kit.muted}>{`${t('mobile.inv2.wo.account')}: ${doc.account_code} ${doc.account_name ?? ''}`}</Text>
      )}
      {purpose && !purpose.account_id && (
        <Text style={[kit.muted, { color: colors.warning }]}>{t('mobile.inv2.wo.no_account')}</Text>
      )}
      {editable ? (
        <>
          <FieldLabel>{t('mobile.inv2.wo.for_whom')}</FieldLabel>
          <ChipSet
            options={PERSON_KINDS}
            value={fields.kind}
            onChange={(kind) => set({ kind, person: null })}
            labelOf={(kind) => t(`mobile.inv2.wo.who_${kind}`)}
          />
          {fields.kind !== 'nobody' && <Person people={people} fields={fields} set={set} />}
        </>
      ) : (
        <Pair stacked label={t('mobile.inv2.wo.for_whom')} value={doc?.person_name || t('mobile.inv2.wo.who_nobody')} />
      )}
      <Field
        label={t('mobile.inv2.wo.note')}
        value={fields.note}
        onChangeText={(note) => set({ note })}
        maxLength={2000}
        multiline
        editable={editable}
      />
    </FormSection>
  );
}

type PersonProps = Pick<Props, 'fields' | 'set'> & { people: ReturnType<typeof usePeople> };

function Person({ people, fields, set }: PersonProps) {
  const { t } = useTranslation();
  const title = t(`mobile.inv2.wo.who_${fields.kind}`);
  if (!people.data) {
    return people.error ? (
      <PageState inline error={people.error} onRetry={() => people.reload()} />
    ) : (
      <ActivityIndicator color={colors.primary} />
    );
  }
  return (
    <SelectField
      title={title}
      captioned
      required
      placeholder="—"
      options={personOptions(people.data, fields.person)}
      selectedId={fields.person ?? undefined}
      onSelect={(person) => set({ person })}
    />
  );
}
