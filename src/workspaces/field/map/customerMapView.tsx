import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { mapsAvailable } from '@/core/position';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { FieldBox } from '@/ui/fieldBox';
import { joined, money, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { ListRow } from '@/ui/rows';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { EMPTY_SELECTION, withCustomer } from '@/workspaces/customers/customerStorePicker';
import { LookupSheet } from '@/workspaces/customers/lookupSheet';
import { countFilters, type MapPin, type NoLocationRow, scopeOf, selectionOf, withSelection } from '../customerMap';
import { MapFilterSheet } from './mapFilterSheet';
import { PinCard } from './pinCard';
import { PinsMap } from './pinsMap';
import { useCustomerMap, VIEWS } from './useCustomerMap';

type Props = {
  /** Whose map it is: the manager can also narrow it to one agent. */
  mode: 'field' | 'manager';
  header?: ReactNode;
};

/** Where the customers are, for agents and their manager. */
export function CustomerMapView({ mode, header }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { bottom } = useSafeAreaInsets();
  const [sheet, setSheet] = useState<'customer' | 'filters' | null>(null);
  const map = useCustomerMap();
  const { data, error, filter, view, selected, camera } = map;
  const matching = data?.pins.filter(({ matches }) => matches) ?? [];
  const missing = data?.no_location ?? [];
  const filters = countFilters(filter);

  const choose = (selection: typeof EMPTY_SELECTION) => {
    setSheet(null);
    map.apply(withSelection(filter, selection));
  };
  const openCustomer = (id: string) =>
    router.navigate(`${mode === 'field' ? '/field/' : '/manage/customers/'}${encodeURIComponent(id)}`);
  const setPlace = (id: string) => router.navigate(`/field/pin?customer=${encodeURIComponent(id)}`);
  const pull = { refreshing: map.refreshing, onRefresh: () => map.reload(true) };

  return (
    <View style={kit.page}>
      {header}
      <View style={s.top}>
        <View style={s.search}>
          <View style={kit.fill}>
            <FieldBox
              name={t('mobile.map.search')}
              icon="magnify"
              text={filter.customer_id && joined(filter.store_name || filter.customer_name, filter.customer_no)}
              placeholder={t('mobile.map.search')}
              onPress={() => setSheet('customer')}
              onClear={() => choose(EMPTY_SELECTION)}
              clearName={t('monthend.pick_clear')}
            />
          </View>
          <View>
            <Square
              icon="filter-variant"
              name={joined(t('mobile.mgr.filters'), filters > 0 && String(filters))}
              onPress={() => setSheet('filters')}
            />
            {filters > 0 && (
              <View style={s.badge} pointerEvents="none">
                <Text style={s.count} allowFontScaling={false}>
                  {filters}
                </Text>
              </View>
            )}
          </View>
        </View>
        <ChipSet
          tabs
          look="segment"
          options={VIEWS}
          value={view}
          onChange={map.show}
          labelOf={(one) =>
            one === 'map'
              ? t('mobile.mgr.tab_map')
              : t(`mobile.map.${one}`, { count: one === 'list' ? matching.length : missing.length })
          }
        />
        {data && (
          <Text style={kit.muted}>{t('custmap.matching', { count: matching.length, total: data.pins.length })}</Text>
        )}
        {map.isMissing && (
          <Notice
            tone="orange"
            icon="map-marker-off-outline"
            text={t('custmap.sel_no_location')}
            onPress={() => setPlace(filter.customer_id as string)}
          >
            <Text style={kit.link}>{t('mobile.field.set_location')}</Text>
          </Notice>
        )}
        {data && error && <ErrorLine text={error} />}
      </View>

      {!data ? (
        <PageState error={error} onRetry={() => map.reload()} />
      ) : view === 'list' ? (
        <ListFrame<MapPin>
          {...pull}
          items={matching}
          keyOf={({ customer_id }) => customer_id}
          empty={t('custmap.none')}
          row={(pin) => (
            <ListRow
              icon="map-marker"
              tint="blue"
              lines={1}
              title={pin.name || NONE}
              subtitle={joined(pin.customer_no, pin.shop_names?.join(', '), pin.district)}
              value={money(pin.debt)}
              valueColor={numberOf(pin.debt) > 0 ? colors.danger : undefined}
              onPress={() => map.focus(pin)}
            />
          )}
        />
      ) : view === 'missing' ? (
        <ListFrame<NoLocationRow>
          {...pull}
          items={missing}
          keyOf={({ customer_id }) => customer_id}
          head={missing.length > 0 && <Text style={kit.muted}>{t('custmap.no_location')}</Text>}
          empty={t('custmap.none')}
          row={({ customer_id, name, customer_no, district, expeditor_name }) => (
            <ListRow
              icon="map-marker-off-outline"
              tint="orange"
              title={name || NONE}
              subtitle={joined(customer_no, district, expeditor_name)}
              value={t('custmap.fix')}
              valueColor={colors.primary}
              onPress={() => setPlace(customer_id)}
            />
          )}
        />
      ) : (
        <View style={kit.fill}>
          {mapsAvailable ? (
            <PinsMap key={camera.build} pins={data.pins} aim={camera.aim} onSelect={map.select} />
          ) : (
            <Text style={s.noMap}>{t('mobile.map.no_embedded')}</Text>
          )}
          {selected && (
            <View style={[s.card, { bottom: Math.max(bottom, 16) }]}>
              <PinCard
                pin={selected}
                onOpen={() => openCustomer(selected.customer_id)}
                onClose={() => map.select(null)}
              />
            </View>
          )}
        </View>
      )}

      <LookupSheet
        kind={sheet === 'customer' ? 'name' : null}
        scope={scopeOf(filter)}
        onClose={() => setSheet(null)}
        onAll={() => choose(EMPTY_SELECTION)}
        onCustomer={(row) => choose(withCustomer(selectionOf(filter), row))}
      />
      <MapFilterSheet
        visible={sheet === 'filters'}
        filter={filter}
        byExpeditor={mode === 'manager'}
        onClose={() => setSheet(null)}
        onApply={(next) => {
          setSheet(null);
          map.apply(next);
        }}
      />
    </View>
  );
}

const s = StyleSheet.create({
  top: { gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
  search: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  badge: {
    position: 'absolute',
    top: -5,
    right: -5,
    minWidth: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 9,
    backgroundColor: colors.danger,
  },
  count: { ...fonts.bodyBold, fontSize: 11, color: colors.primaryText },
  noMap: { ...kit.text, margin: 'auto', padding: 28, textAlign: 'center' },
  card: { position: 'absolute', left: 12, right: 12 },
});
