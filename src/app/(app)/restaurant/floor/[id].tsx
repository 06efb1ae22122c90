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
import type { Press } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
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

const fetchFloor = async (id: string) => {
  const [areas, tables] = await Promise.all([fetchAreas(id), fetchTables(id)]);
  return { areas: [...areas].sort((a, b) => a.sort_order - b.sort_order), tables };
};

type NewTable = { code: string; seats: string; area: string | null };
const START: NewTable = { code: '', seats: '4', area: null };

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

  // Held here: a long floor scrolls the forms out of the page.
  const [newArea, setNewArea] = useState('');
  const [newTable, setNewTable] = useState(START);
  const change = (typed: Partial<NewTable>) => setNewTable((now) => ({ ...now, ...typed }));

  const addArea = () =>
    act(
      'area',
      ({ areas }) => createArea(id, { name: newArea.trim(), sort_order: areas.length, active: true }),
      () => setNewArea(''),
    );
  const remove = async (area: DiningArea) => {
    const agreed = await ask({
      title: t('mobile.rest2.floor.del_area'),
      message: t('mobile.rest2.floor.del_area_confirm', { name: area.name }),
      yes: t('mobile.rest2.delete'),
      danger: true,
    });
    if (agreed) await act('delete', () => deleteArea({ id: area.id, restaurant_id: id }));
  };
  const addTable = async () => {
    const code = newTable.code.trim();
    if (!code) return refuse(t('mobile.rest2.floor.err_code'));
    await act(
      'table',
      ({ areas }) => {
        const area_id = areas.some((area) => area.id === newTable.area) ? newTable.area : null;
        return createTable(
          id,
          tableBody({ code, capacity: newSeats(newTable.seats), area_id, name: null, active: true }),
        );
      },
      () => change({ code: '', seats: START.seats }),
    );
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
                {manages && <AreaForm name={newArea} onType={setNewArea} onAdd={addArea} busy={busy === 'area'} />}
              </Panel>
              {manages && (
                <TableForm
                  table={newTable}
                  onChange={change}
                  areas={data.areas}
                  onAdd={addTable}
                  busy={busy === 'table'}
                />
              )}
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

type AreaFormProps = { name: string; onType: (name: string) => void; onAdd: Press; busy: boolean };

function AreaForm({ name, onType, onAdd, busy }: AreaFormProps) {
  const { t } = useTranslation();
  return (
    <>
      <Field
        accessibilityLabel={t('mobile.rest2.floor.area_ph')}
        placeholder={t('mobile.rest2.floor.area_ph')}
        value={name}
        onChangeText={onType}
      />
      <Button
        look="soft"
        icon="plus"
        label={t('mobile.rest2.add')}
        onPress={onAdd}
        busy={busy}
        disabled={!name.trim()}
      />
    </>
  );
}

type TableFormProps = {
  table: NewTable;
  onChange: (change: Partial<NewTable>) => void;
  areas: readonly DiningArea[];
  onAdd: Press;
  busy: boolean;
};

function TableForm({ table, onChange, areas, onAdd, busy }: TableFormProps) {
  const { t } = useTranslation();
  const options = [
    { id: null, label: t('mobile.rest2.floor.no_area') },
    ...areas.map(({ id, name }) => ({ id, label: name })),
  ];
  return (
    <Panel title={t('mobile.rest2.floor.add_table')} gap={12}>
      <Field
        label={t('mobile.rest2.floor.code')}
        placeholder="T01"
        value={table.code}
        onChangeText={(code) => onChange({ code })}
        autoCapitalize="characters"
        autoCorrect={false}
        maxLength={20}
      />
      <Field
        label={t('mobile.rest2.floor.capacity')}
        value={table.seats}
        onChangeText={(seats) => onChange({ seats })}
        keyboardType="number-pad"
        selectTextOnFocus
      />
      <SelectField
        captioned
        title={t('mobile.rest2.floor.area')}
        options={options}
        selectedId={options.some(({ id }) => id === table.area) ? table.area : null} // it may be gone by now
        onSelect={(area) => onChange({ area })}
      />
      <Button size="l" icon="plus" label={t('mobile.rest2.floor.add_table')} onPress={onAdd} busy={busy} />
    </Panel>
  );
}
