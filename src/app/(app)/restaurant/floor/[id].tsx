import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ChosenChip } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { Locked } from '@/ui/formScreen';
import { LongPage, Rows } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { byArea, newSeats } from '@/workspaces/restaurant/floor/rules';
import { ManagedTable, TableRow } from '@/workspaces/restaurant/floor/tableRow';
import { Told } from '@/workspaces/restaurant/restaurantPage';
import { fetchRestaurants } from '@/workspaces/restaurant/restaurants';
import {
  createArea,
  createTable,
  type DiningArea,
  deleteArea,
  fetchAreas,
  fetchTables,
  tableBody,
} from '@/workspaces/restaurant/tables';
import { restErr } from '@/workspaces/restaurant/texts';

const fetchFloor = async (id: string) => {
  const [areas, tables] = await Promise.all([fetchAreas(id), fetchTables(id)]);
  return { areas: [...areas].sort((a, b) => a.sort_order - b.sort_order), tables };
};

export default function FloorScreen() {
  const { id = '' } = useParams();
  return <FloorPlan key={id} id={id} />;
}

/** The areas and tables of a restaurant. */
function FloorPlan({ id }: { id: string }) {
  const { t } = useTranslation();
  const floor = useRecord(() => fetchFloor(id), { errorText: restErr });
  const { data, error, busy, refusal, refuse, act } = floor;
  const name = useFresh(fetchRestaurants).data?.find((one) => one.id === id)?.name;
  useHeader({ title: name || t('mobile.rest2.floor.title') });
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.settings.manage'));

  const add = (area: string, done: () => void) =>
    act('area', ({ areas }) => createArea(id, { name: area, sort_order: areas.length, active: true }), done);
  const remove = async (area: DiningArea) => {
    const agreed = await ask({
      title: t('mobile.rest2.floor.del_area'),
      message: t('mobile.rest2.floor.del_area_confirm', { name: area.name }),
      yes: t('mobile.rest2.delete'),
      danger: true,
    });
    if (agreed) await act('delete', () => deleteArea({ id: area.id, restaurant_id: id }));
  };
  const addTable = ({ code, seats, area }: NewTable, done: () => void) => {
    if (!code.trim()) return refuse(t('mobile.rest2.floor.err_code'));
    const table = { code: code.trim(), capacity: newSeats(seats), area_id: area, name: null, active: true };
    return act('table', () => createTable(id, tableBody(table)), done);
  };
  return (
    <KeyboardRoom style={kit.page}>
      <Told wrong={refusal ?? (data && error)} onWrongRead={refusal ? () => refuse(null) : undefined} />
      <Locked on={busy !== null}>
        <LongPage
          waits={data === null}
          error={data === null ? error : null}
          refreshing={floor.refreshing}
          onRefresh={() => floor.reload(true)}
        >
          {data && (
            <>
              <Panel title={t('mobile.rest2.floor.areas')} gap={12}>
                {data.areas.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.floor.no_areas')}</Text>}
                <View style={kit.wrap}>
                  {data.areas.map((area) => (
                    <ChosenChip
                      key={area.id}
                      label={area.name}
                      name={`${area.name}: ${t('mobile.rest2.floor.del_area')}`}
                      onRemove={() => remove(area)}
                      disabled={!manages}
                    />
                  ))}
                </View>
                {manages && <AreaForm onAdd={add} busy={busy === 'area'} />}
              </Panel>
              {manages && <TableForm areas={data.areas} onAdd={addTable} busy={busy === 'table'} />}
              {data.tables.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.pos.no_tables')}</Text>}
              {byArea(data.areas, data.tables).map(({ area, tables }) => (
                <Rows
                  key={area?.id ?? ''}
                  title={area?.name ?? t('mobile.rest2.floor.no_area')}
                  rows={tables}
                  row={(table, first) =>
                    manages ? (
                      <ManagedTable key={table.id} restaurant={id} table={table} first={first} page={floor} />
                    ) : (
                      <TableRow table={table} first={first} />
                    )
                  }
                />
              ))}
            </>
          )}
        </LongPage>
      </Locked>
    </KeyboardRoom>
  );
}

type AreaFormProps = { onAdd: (name: string, done: () => void) => Promise<unknown>; busy: boolean };

function AreaForm({ onAdd, busy }: AreaFormProps) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  return (
    <>
      <Field
        accessibilityLabel={t('mobile.rest2.floor.area_ph')}
        placeholder={t('mobile.rest2.floor.area_ph')}
        value={name}
        onChangeText={setName}
      />
      <Button
        look="soft"
        icon="plus"
        label={t('mobile.rest2.add')}
        onPress={() => onAdd(name.trim(), () => setName(''))}
        busy={busy}
        disabled={!name.trim()}
      />
    </>
  );
}

type NewTable = { code: string; seats: string; area: string | null };
const START: NewTable = { code: '', seats: '4', area: null };
type TableFormProps = {
  areas: readonly DiningArea[];
  onAdd: (table: NewTable, done: () => void) => unknown;
  busy: boolean;
};

function TableForm({ areas, onAdd, busy }: TableFormProps) {
  const { t } = useTranslation();
  const [table, setTable] = useState(START);
  const set = (change: Partial<NewTable>) => setTable((now) => ({ ...now, ...change }));
  const area = areas.some(({ id }) => id === table.area) ? table.area : null; // it may be gone by now
  return (
    <Panel title={t('mobile.rest2.floor.add_table')} gap={12}>
      <Field
        label={t('mobile.rest2.floor.code')}
        placeholder="T01"
        value={table.code}
        onChangeText={(code) => set({ code })}
        autoCapitalize="characters"
        autoCorrect={false}
        maxLength={20}
      />
      <Field
        label={t('mobile.rest2.floor.capacity')}
        value={table.seats}
        onChangeText={(seats) => set({ seats })}
        keyboardType="number-pad"
        selectTextOnFocus
      />
      <SelectField
        captioned
        title={t('mobile.rest2.floor.area')}
        options={[
          { id: null, label: t('mobile.rest2.floor.no_area') },
          ...areas.map(({ id, name }) => ({ id, label: name })),
        ]}
        selectedId={area}
        onSelect={(id) => set({ area: id })}
      />
      <Button
        size="l"
        icon="plus"
        label={t('mobile.rest2.floor.add_table')}
        onPress={async () => void (await onAdd({ ...table, area }, () => set({ code: '', seats: START.seats })))}
        busy={busy}
      />
    </Panel>
  );
}
