import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { within } from '@/core/timeLimit';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { OneChip } from '@/ui/chipSet';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { toggled } from '@/ui/toggled';
import { useAnswer } from '@/ui/useAnswer';
import { CustomerStorePicker, EMPTY_SELECTION } from '@/workspaces/customers/customerStorePicker';
import { fetchAssignExpeditors } from '@/workspaces/customers/customers';
import { BAKU_DISTRICTS } from '@/workspaces/customers/districts';
import { lookupCustomer } from '@/workspaces/customers/lookup';
import type { AssignExpeditor } from '@/workspaces/customers/records';
import { type MapFilter, NO_FILTER, scopeOf, selectionOf, withSelection } from '../customerMap';

const LONGEST_LOOK = 4000;

type Props = { filter: MapFilter; byExpeditor: boolean; onApply: (filter: MapFilter) => void };

/** What the map is narrowed by; it takes effect with the button. */
export function MapFilterSheet({ visible, onClose, ...content }: Props & { visible: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const [expeditors, setExpeditors] = useState<AssignExpeditor[]>([]);
  return (
    <BottomSheet visible={visible} title={t('mobile.mgr.filters')} onClose={onClose}>
      <Filters {...content} expeditors={expeditors} onExpeditors={setExpeditors} />
    </BottomSheet>
  );
}

type FiltersProps = Props & { expeditors: AssignExpeditor[]; onExpeditors: (rows: AssignExpeditor[]) => void };

function Filters({ filter: applied, byExpeditor, onApply, expeditors, onExpeditors }: FiltersProps) {
  const { t } = useTranslation();
  const [filter, setFilter] = useState(applied);
  const { districts, expeditor_id, customer_id } = filter;
  const open = useRef(true);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  const wanted = byExpeditor && expeditors.length === 0;
  useEffect(() => {
    if (wanted) fetchAssignExpeditors().then(onExpeditors, () => {});
  }, [wanted, onExpeditors]);

  // A customer outside the districts or of another agent falls out of the filter.
  const look = () => lookupCustomer(customer_id as string, scopeOf(filter));
  const found = useAnswer(look, customer_id ? JSON.stringify([customer_id, districts, expeditor_id]) : null, {
    wait: 0,
  });
  if (customer_id && found.data?.length === 0) setFilter(withSelection(filter, EMPTY_SELECTION));

  const apply = async () => {
    const rows = customer_id ? await within(LONGEST_LOOK, look()).catch(() => null) : null;
    if (open.current) onApply(rows?.length === 0 ? withSelection(filter, EMPTY_SELECTION) : filter);
  };
  const toggle = (one: string) =>
    setFilter({
      ...filter,
      districts: toggled(districts, one),
    });

  return (
    <>
      <View style={s.head}>
        <Text style={kit.muted}>{t('customers.district')}</Text>
        <Tap role="link" onPress={() => setFilter(NO_FILTER)}>
          <Text style={kit.link}>{t('custmap.clear')}</Text>
        </Tap>
      </View>
      <View style={kit.wrap}>
        {BAKU_DISTRICTS.map((one) => (
          <OneChip key={one} look="block" label={one} on={districts.includes(one)} onPress={() => toggle(one)} />
        ))}
      </View>
      <CustomerStorePicker
        value={selectionOf(filter)}
        onChange={(selection) => setFilter(withSelection(filter, selection))}
        scope={scopeOf(filter)}
      />
      {byExpeditor && expeditors.length > 0 && (
        <SelectField
          captioned
          title={t('custmap.expeditor')}
          placeholder={t('custmap.all')}
          options={[
            { id: null, label: t('custmap.all') },
            ...expeditors.map(({ id, name, phone }) => ({ id, label: name || phone || '—' })),
          ]}
          selectedId={expeditor_id ?? null}
          onSelect={(id) => setFilter({ ...filter, expeditor_id: id ?? undefined })}
        />
      )}
      <SheetFoot>
        <Button size="l" label={t('mobile.mgr.apply')} onPress={apply} />
      </SheetFoot>
    </>
  );
}

const s = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
