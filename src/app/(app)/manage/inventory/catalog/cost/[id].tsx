import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchProductCost } from '@/core/catalog';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { errorText } from '@/ui/errors';
import { decimal, fmtDate, money, unbroken, uom, upper } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';

type Num = string | number;
type ProductCost = {
  name: string;
  unit: string;
  on_hand: Num;
  avg_cost: Num;
  formula?: Record<'qty_before' | 'cost_before' | 'qty' | 'landed' | 'total_qty' | 'cost_after', Num> | null;
  last_receipt_landed?: Num | null;
  last_receipt_parts: { kind: string; per_unit: Num }[];
  purchase_prices?:
    | {
        supplier_id: string;
        supplier_name?: string | null;
        price_date: string;
        unit_price: Num;
        vat_included: boolean;
        unit_price_ex_vat: Num;
      }[]
    | null;
  sale_price: Num;
  sale_price_ex_vat: Num;
  margin: Num;
  margin_pct?: Num | null;
  history: {
    date: string;
    po_doc_no?: string | null;
    landed_unit_cost?: Num | null;
    kind: string;
    stock_part?: Num;
    cogs_part?: Num;
    qty: Num;
    purchase_price?: Num | null;
    extra_per_unit: Num;
  }[];
};

const PART: Record<string, string> = {
  purchase: '#5B3FE5',
  delivery: '#38BDF8',
  customs: '#10B981',
  insurance: '#F59E0B',
  other: '#94A3B8',
};
const partColor = (kind: string) => PART[kind] ?? '#CBD5E1';
const of = (value?: Num | null) => Number(value) || 0;
const two = (value?: Num | null) => decimal(of(value), 2);
const orDash = (value?: Num | null) => (value === null || value === undefined ? '—' : two(value));

function Line({ label, value, color, bold }: { label: string; value: string; color?: string; bold?: boolean }) {
  return (
    <View style={[kit.row, bold && s.total]}>
      <Text style={[bold ? kit.strong : kit.muted, kit.fill]}>{label}</Text>
      <Text style={[bold ? kit.strong : kit.text, s.value, color ? { color } : null]}>{unbroken(value)}</Text>
    </View>
  );
}

function Average({ cost }: { cost: ProductCost }) {
  const { t } = useTranslation();
  const { formula: f, last_receipt_parts: parts } = cost;
  const sum = parts.reduce((total, part) => total + of(part.per_unit), 0) || 1;
  return (
    <View style={s.card}>
      <Text style={kit.muted}>{upper(t('landed.avg_cost_now', { qty: decimal(of(cost.on_hand)) }))}</Text>
      <Text style={s.average}>
        {money(of(cost.avg_cost))}
        <Text style={kit.muted}>{` / ${uom(cost.unit)}`}</Text>
      </Text>
      {f && (
        <Text style={kit.muted}>
          {`(${decimal(of(f.qty_before))} × ${two(f.cost_before)} + ${decimal(of(f.qty))} × ${two(f.landed)}) ÷ ${decimal(of(f.total_qty))} = ${two(f.cost_after)}`}
        </Text>
      )}
      {of(cost.last_receipt_landed) !== 0 && (
        <>
          <Text style={kit.text}>
            {unbroken(t('landed.last_receipt_built', { amount: money(of(cost.last_receipt_landed)) }))}
          </Text>
          <View style={s.bar}>
            {parts.map(({ kind, per_unit }, i) => (
              <View
                key={`${kind} ${i}`}
                style={{ width: `${(of(per_unit) / sum) * 100}%`, backgroundColor: partColor(kind) }}
              />
            ))}
          </View>
          <View style={kit.wrap}>
            {parts.map(({ kind, per_unit }, i) => (
              <View key={`${kind} ${i}`} style={s.legend}>
                <View style={[s.dot, { backgroundColor: partColor(kind) }]} />
                <Text style={kit.muted}>
                  {`${kind === 'purchase' ? t('landed.part_purchase') : codeText('landed.kind_', kind)} ${two(per_unit)}`}
                </Text>
              </View>
            ))}
          </View>
        </>
      )}
    </View>
  );
}

function Margin({ cost }: { cost: ProductCost }) {
  const { t } = useTranslation();
  const prices = cost.purchase_prices ?? [];
  const loss = of(cost.margin) < 0;
  const share =
    cost.margin_pct === null || cost.margin_pct === undefined ? '' : ` · ${decimal(of(cost.margin_pct), 1)}%`;
  return (
    <View style={s.card}>
      {prices.length === 0 && <Line label={t('landed.purchase_price')} value={t('landed.no_purchase_price')} />}
      {prices.map((p) => (
        <Line
          key={p.supplier_id}
          label={t('landed.last_purchase_label', { supplier: p.supplier_name ?? '', date: fmtDate(p.price_date) })}
          value={`${money(of(p.unit_price))} ${t(p.vat_included ? 'landed.basis_incl' : 'landed.basis_excl')}${
            p.vat_included ? ` · ${t('landed.ex_vat_short', { amount: two(p.unit_price_ex_vat) })}` : ''
          }`}
        />
      ))}
      <Line label={t('landed.avg_cost_ex_vat')} value={money(of(cost.avg_cost))} />
      <Line label={t('landed.sale_incl_vat')} value={money(of(cost.sale_price))} />
      <Line label={t('landed.sale_ex_vat')} value={money(of(cost.sale_price_ex_vat))} />
      <Line
        bold
        label={t('landed.margin')}
        value={money(of(cost.margin)) + share}
        color={TINT[loss ? 'red' : 'green'].fg}
      />
      {loss && <Text style={kit.error}>{t('landed.loss_note')}</Text>}
    </View>
  );
}

function Cost({ id }: { id: string }) {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(() => fetchProductCost<ProductCost>(id), {
    question: id,
    errorText,
  });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <Text style={kit.heading}>{data.name}</Text>
      <Average cost={data} />
      <SectionLabel>{t('landed.sale_and_margin')}</SectionLabel>
      <Margin cost={data} />
      <SectionLabel>{t('landed.receipt_history')}</SectionLabel>
      {data.history.length === 0 && <Text style={kit.muted}>{t('landed.no_history')}</Text>}
      {data.history.map((h, i) => (
        <View key={`${h.date} ${h.po_doc_no} ${i}`} style={s.card}>
          <View style={kit.row}>
            <Text style={[kit.strong, kit.fill]}>{`${fmtDate(h.date)} · ${h.po_doc_no ?? 'PO'}`}</Text>
            <Text style={kit.amount}>{orDash(h.landed_unit_cost)}</Text>
          </View>
          {h.kind === 'extra_cost' && (
            <Text style={kit.muted}>
              {unbroken(
                `${t('landed.later_cost')} · ${t('landed.to_stock')} ${money(of(h.stock_part))} · ${t('landed.to_cogs')} ${money(of(h.cogs_part))}`,
              )}
            </Text>
          )}
          <Text style={kit.muted}>
            {`${t('landed.qty')} ${decimal(of(h.qty))} · ${t('landed.col_price')} ${orDash(h.purchase_price)} · ${t('landed.col_extra_unit')} +${two(h.extra_per_unit)}`}
          </Text>
        </View>
      ))}
    </PageScroll>
  );
}

/** What a product costs, and how that came about. */
export default function ProductCostScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const allowed = useAuthStore((session) => hasPerm(session.claims, 'inventory.cost.view'));
  return allowed ? <Cost id={id} /> : <PageState error={t('landed.no_cost_perm')} />;
}

const s = StyleSheet.create({
  card: { ...kit.card, padding: 14, gap: 8 },
  average: { ...kit.heading, fontSize: 28 },
  bar: { flexDirection: 'row', height: 12, borderRadius: 6, overflow: 'hidden', backgroundColor: colors.well },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 10, height: 10, borderRadius: 3 },
  value: { flexShrink: 1, textAlign: 'right' },
  total: { ...kit.divided, paddingTop: 8 },
});
