import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { SearchBox } from '@/ui/form';
import { joined, money, serverQty, uom } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { PlaceField, usePlaces } from '@/ui/placeField';
import { QtyLine } from '@/ui/qtyLine';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { useAskBack } from '@/ui/useAskBack';
import { useFill } from '@/ui/useFill';
import { useRecord } from '@/ui/useRecord';
import { errText } from '@/workspaces/catalog/errors';
import {
  type CreatedPo,
  createReorderPOs,
  fetchReorderRows,
  type ReorderSuggestion,
} from '@/workspaces/purchasing/reorder';
import { groupsOf, ordersOf, type ReorderChoice, type ReorderGroup } from '@/workspaces/purchasing/reorderGroups';

const whyNot = errText('reorder');

const PURCHASE_ORDERS = '/manage/purchasing/orders';
const AS_PROPOSED: ReorderChoice = { out: new Set(), typed: {} };

type Item = { key: string; group: ReorderGroup; row?: ReorderSuggestion; last: boolean };

const itemsOf = (groups: readonly ReorderGroup[]): Item[] =>
  groups.flatMap((group) => [
    { key: `supplier ${group.supplier}`, group, last: false },
    ...group.rows.map((row) => ({ key: row.product_id, group, row, last: row === group.rows.at(-1) })),
  ]);

/** What is running out, and the orders that bring it back. */
export default function ReorderScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { bottom } = useSafeAreaInsets();
  const orders = useAuthStore((session) => hasPerm(session.claims, 'po.write'));
  const proposals = useRecord(fetchReorderRows, {
    focus: false,
    stays: true,
    errorText: whyNot,
    terms: (rows) => new Set(rows.map((row) => row.product_id)), // a colleague may have ordered them
  });
  const places = usePlaces();
  const [chosen, setChosen] = useState<string | null>(null);
  const place = chosen ?? places[0]?.id ?? null;
  const [query, setQuery] = useState('');
  // New proposals begin anew, but for those that come with a refusal: the next try sends the same.
  const anew = proposals.refusal === null && !proposals.sending;
  const { form: choice, set } = useFill(proposals.data, () => AS_PROPOSED, AS_PROPOSED, anew);
  const [unsure, setUnsure] = useState(false);
  const { data: rows, busy, refusal } = proposals;
  useAskBack(() =>
    (rows ?? []).some(({ product_id, suggested_qty: proposed }) => {
      const typed = choice.typed[product_id];
      return typed !== undefined && typed !== serverQty(proposed) && !choice.out.has(product_id);
    }),
  );
  if (!rows && !proposals.error) return <PageState />;

  const locked = busy !== null;
  const groups = groupsOf(rows ?? [], query);
  const wanted = ordersOf(groups, choice, place ?? '', t('mobile.inv2.reorder.po_note'));
  const put = (ids: readonly string[], isIn: boolean) => {
    const out = new Set(choice.out);
    for (const id of ids) isIn ? out.delete(id) : out.add(id);
    set({ out });
  };

  const tellCreated = async (created: CreatedPo[]) => {
    const go = await ask({
      title: t('mobile.inv2.reorder.created_n', { count: created.length }),
      message: created
        .map(({ po_id, doc_no, line_count, goods_total }) =>
          joined(
            doc_no || po_id.slice(0, 8),
            t('mobile.inv2.reorder.lines_n', { count: line_count }),
            money(goods_total),
          ),
        )
        .join('\n'),
      yes: t('mobile.inv2.reorder.open_pos'),
      no: t('common.close'),
    });
    if (go) router.navigate(PURCHASE_ORDERS);
  };
  const create = async () => {
    await proposals.act(
      'create',
      () => {
        setUnsure(false);
        return createReorderPOs(wanted).catch((e) => {
          setUnsure(e instanceof UnsureError);
          throw e;
        });
      },
      (created) => {
        tellCreated(created);
        const ordered = wanted.flatMap(({ lines }) => lines.map((line) => line.product_id));
        put(ordered, false); // until the new proposals come, nothing is ordered twice
      },
    );
  };

  return (
    <KeyboardRoom sink={orders ? Math.max(bottom - 10, 0) : 0} style={kit.page}>
      <ListFrame
        items={itemsOf(groups)}
        keyOf={({ key }) => key}
        gap={0}
        row={({ group, row, last }) =>
          row ? (
            <Grouped first={false} last={last}>
              <ProductLine
                row={row}
                isIn={!choice.out.has(row.product_id)}
                typed={choice.typed[row.product_id]}
                locked={locked}
                onTick={(isIn) => put([row.product_id], isIn)}
                onType={(text) => set({ typed: { ...choice.typed, [row.product_id]: text } })}
              />
            </Grouped>
          ) : (
            <View style={s.group}>
              <Grouped first last={false}>
                <SupplierHead group={group} out={choice.out} locked={locked} onTick={put} />
              </Grouped>
            </View>
          )
        }
        head={
          <>
            <SearchBox
              inset
              placeholder={t('mobile.inv2.reorder.search')}
              value={query}
              onChangeText={setQuery}
              editable={!locked}
            />
            <Panel>
              <Text style={kit.title}>{t('mobile.inv2.reorder.below_n', { count: rows?.length ?? 0 })}</Text>
              <PlaceField
                captioned
                title={t('mobile.inv2.reorder.location')}
                placeholder="—"
                places={places}
                value={place}
                onChange={setChosen}
              />
            </Panel>
          </>
        }
        error={proposals.error}
        errorAbove={rows !== null}
        empty={t(rows?.length ? 'mobile.ui.nothing_found' : 'mobile.mgmt.empty_reorder')}
        refreshing={proposals.refreshing}
        onRefresh={() => {
          if (!unsure) proposals.refuse(null);
          return proposals.reload(true);
        }}
      />
      {refusal && (
        <View style={s.error}>
          <ErrorLine text={refusal} />
          {unsure && (
            <Button
              look="soft"
              leads
              label={t('mobile.inv2.reorder.open_pos')}
              onPress={() => router.navigate(PURCHASE_ORDERS)}
            />
          )}
        </View>
      )}
      {orders && (
        <FooterButton
          label={t('mobile.inv2.reorder.create_n', { count: wanted.length })}
          onPress={create}
          busy={locked}
          disabled={wanted.length === 0 || place === null}
        />
      )}
    </KeyboardRoom>
  );
}

type TickProps = { name: string; on: boolean; disabled: boolean; onChange: (on: boolean) => void };

const Tick = ({ name, on, disabled, onChange }: TickProps) => (
  <Tap role="checkbox" name={name} on={on} disabled={disabled} onPress={() => onChange(!on)} style={s.tick}>
    <TickBox on={on} />
  </Tap>
);

type SupplierHeadProps = {
  group: ReorderGroup;
  out: ReadonlySet<string>;
  locked: boolean;
  onTick: (ids: readonly string[], isIn: boolean) => void;
};

function SupplierHead({ group: { supplier, name, rows }, out, locked, onTick }: SupplierHeadProps) {
  const { t } = useTranslation();
  const title = supplier === null ? t('mobile.inv2.reorder.no_supplier') : (name ?? '—');
  const ids = rows.map((row) => row.product_id);
  return (
    <View style={s.head}>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.heading} numberOfLines={2}>
            {title}
          </Text>
          <Text style={kit.muted}>{t('mobile.inv2.reorder.products_n', { count: rows.length })}</Text>
        </View>
        {supplier === null ? (
          <Pill label={t('mobile.inv2.reorder.skipped')} tone="grey" />
        ) : (
          <Tick
            name={title}
            on={!ids.some((id) => out.has(id))}
            disabled={locked}
            onChange={(isIn) => onTick(ids, isIn)}
          />
        )}
      </View>
      {supplier === null && <Text style={kit.muted}>{t('mobile.inv2.reorder.no_supplier_hint')}</Text>}
    </View>
  );
}

type ProductLineProps = {
  row: ReorderSuggestion;
  isIn: boolean;
  typed: string | undefined;
  locked: boolean;
  onTick: (isIn: boolean) => void;
  onType: (text: string) => void;
};

function ProductLine({ row, isIn, typed, locked, onTick, onType }: ProductLineProps) {
  const { t } = useTranslation();
  const orderable = row.preferred_supplier_id !== null;
  return (
    <View style={[kit.divided, s.line]}>
      {orderable && <Tick name={row.product_name} on={isIn} disabled={locked} onChange={onTick} />}
      <View style={kit.fill}>
        <QtyLine
          first
          name={row.product_name}
          sub={t('mobile.inv2.reorder.stock_line', {
            on_hand: `${serverQty(row.on_hand)} ${uom(row.unit)}`,
            threshold: serverQty(row.reorder_threshold),
          })}
          value={typed ?? serverQty(row.suggested_qty)}
          onChange={onType}
          disabled={locked || !orderable}
        />
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  group: { paddingTop: 10 },
  head: { gap: 6, paddingVertical: 12 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  tick: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginLeft: -10 },
  error: { gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
});
