/*
 * Turns the goods deposited with a customer into a flat list of keyed pieces for the page's list.
 * `depositTab` works with two levels of detail: the deposit lines grouped by product once they are
 * loaded, and until then the plain rows of the summary. After the goods come the last count, the
 * settlements and the debts, each in its own component. The builder is a plain function, so
 * translation and clock hooks sit in those components.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { daysSince } from '@/ui/days';
import { FitText } from '@/ui/fitText';
import { fmtDate, joined, money, qty, uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, statusTone, TINT } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import type { CustomerCardSummary } from '@/workspaces/customers/summary';
import type { Open } from '@/workspaces/customers/useOpen';
import type { ConsignmentSettlement, DepositRow } from '@/workspaces/distribution/settlements';
import { DebtCard } from './debtCard';
import { type Piece, piece } from './pieces';
import { type DepositProduct, depositProducts, lastCount, n, openDebts, qtyText } from './rules';
import type { CardDetails } from './useCard';

/**
 * The most settlements the panel shows.
 */
const SETTLEMENTS = 6;

type Props = { id: string; summary: CustomerCardSummary; details: CardDetails; mayPay: boolean; open: Open };

/** The goods that stand with the customer, by product, with the counts and the debts that come of them. */
export function depositTab({ id, summary, details, mayPay, open }: Props): Piece[] {
  const { depositLines, stores, settlements } = details;
  // Missing lines leave `products` empty-handed, which selects the summary rows below. An empty
  // array is still an answer: it counts as loaded and does not bring the summary rows back.
  const products = depositLines && depositProducts(depositLines);
  // The count is looked for only once the products are known, so it does not appear under the
  // plain rows.
  const counted = products && lastCount(stores);
  // Absent parts spread an empty array, which keeps null entries out of the list. The keys share
  // one list, so product ids and the fixed names such as 'note' and 'debts' must stay distinct.
  // The note and the debts are there in every case; the debt card has its own text for no debts.
  return [
    piece('note', <Note none={(products ?? summary.deposit).length === 0} />),
    ...(products
      ? products.map((product) => piece(product.id, <Product product={product} />))
      : summary.deposit.length > 0
        ? [piece('rows', <PlainDeposit rows={summary.deposit} />)]
        : []),
    ...(counted ? [piece('count', <LastCount store={counted} />)] : []),
    ...(settlements.length > 0 ? [piece('settlements', <Settlements rows={settlements} open={open} />)] : []),
    piece(
      'debts',
      <DebtCard debts={openDebts(summary)} onPay={mayPay ? () => open('/field/pay', { customer: id }) : undefined} />,
    ),
  ];
}

function Note({ none }: { none: boolean }) {
  const { t } = useTranslation();
  return (
    <View style={s.note}>
      <Text style={kit.muted}>{t('mobile.field.deposit_ours')}</Text>
      {none && <Text style={kit.text}>{t('mobile.field.no_deposit')}</Text>}
    </View>
  );
}

/**
 * One panel per product: the totals on top are summed up beforehand by `depositProducts`, and
 * `docs` below are the single lines, each with its own placed and remaining quantity and its own
 * unit.
 */
function Product({ product }: { product: DepositProduct }) {
  const { t } = useTranslation();
  const { name, code, unit, price, docs, placed, sold, returned, left, value } = product;
  // The optional third entry marks the cell to stand out. Only the remaining quantity carries the
  // unit, and the labels serve as keys, so they have to differ from each other.
  const cells: [label: string, value: string, strong?: boolean][] = [
    [t('custpage.dep.placed'), qty(placed)],
    [t('custpage.dep.sold'), qty(sold)],
    [t('custpage.dep.returned'), qty(returned)],
    [t('custpage.dep.remaining'), qtyText(left, unit), true],
  ];
  // A product with nothing left is dimmed, not dropped, so what was placed, sold and returned
  // stays readable. In the document rows the index is part of the key because one placement or
  // transfer can supply more than one line.
  return (
    <Panel dim={left <= 0}>
      <View style={s.top}>
        <View style={s.texts}>
          <Text style={kit.title}>{name}</Text>
          <Text style={kit.muted}>
            {joined(code, `${money(n(price))} / ${unit ? uom(unit) : t('mobile.field.unit_short')}`)}
          </Text>
        </View>
        <View style={s.end}>
          <Text style={kit.amount}>{money(value)}</Text>
          <Text style={kit.muted}>{t('mobile.field.left_value')}</Text>
        </View>
      </View>
      <View style={s.cells}>
        {cells.map(([label, figure, strong]) => (
          <View key={label} style={[s.cell, strong && s.strong]}>
            <FitText style={[s.figure, strong && { color: TINT.purple.fg }]}>{figure}</FitText>
            <FitText style={s.label}>{label}</FitText>
          </View>
        ))}
      </View>
      {docs.map((line, i) => (
        <View key={`${line.placement_id ?? line.transfer_id} ${i}`} style={s.doc}>
          <Text style={[kit.muted, kit.fill]}>
            {joined(
              line.source === 'transfer' ? t('custpage.dep.from_transfer') : line.placement_doc_no || '—',
              fmtDate(line.placement_date),
            )}
          </Text>
          <Text style={kit.muted}>
            {t('mobile.field.placed_left', { placed: qty(n(line.placed)), left: qtyText(line.remaining, line.unit) })}
          </Text>
        </View>
      ))}
    </Panel>
  );
}

const PlainDeposit = ({ rows }: { rows: CustomerCardSummary['deposit'] }) => (
  <Panel gap={0}>
    {rows.map((row, i) => (
      <InnerRow
        key={`${row.store_id} ${row.product_id}`}
        first={i === 0}
        title={row.product_name || '—'}
        sub={row.store_name}
        right={
          <View style={s.end}>
            <Text style={kit.amount}>{qtyText(row.on_hand, row.unit)}</Text>
            <Text style={kit.muted}>{money(n(row.value))}</Text>
          </View>
        }
      />
    ))}
  </Panel>
);

/**
 * A count without a document number puts empty text in the sentence, and `trim` takes off a space
 * this may leave at either end.
 */
function LastCount({ store }: { store: DepositRow }) {
  const { t } = useTranslation();
  const now = useNow();
  const { last_count_date: date, last_count_no: doc } = store;
  return (
    <View style={s.doc}>
      <Icon name="history" size={18} color={colors.textMuted} />
      <Text style={[kit.muted, kit.fill]}>
        {t('mobile.field.last_count_ago', { doc: doc ?? '', date: fmtDate(date), n: daysSince(date, now) }).trim()}
      </Text>
    </View>
  );
}

/**
 * Takes the first six rows as they come, without sorting: of nine settlements, the last three are
 * not shown here. 'pending_approval' borrows the tone of 'pending', while the label keeps the full
 * status.
 */
function Settlements({ rows, open }: { rows: readonly ConsignmentSettlement[]; open: Open }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('cons.settle.title')} gap={0}>
      {rows.slice(0, SETTLEMENTS).map((row, i) => (
        <InnerRow
          key={row.id}
          first={i === 0}
          title={joined(row.doc_no || '—', fmtDate(row.settlement_date))}
          sub={row.location_name ?? undefined}
          right={
            <Pill
              label={codeText('cons.status.', row.status)}
              tone={statusTone(row.status === 'pending_approval' ? 'pending' : row.status)}
            />
          }
          onPress={() => open('/field/settle', { id: row.id })}
        />
      ))}
    </Panel>
  );
}

/**
 * `doc` serves both the document lines of a product and the last count. Tabular digits have equal
 * width, so the figures keep their alignment.
 */
const s = StyleSheet.create({
  note: { gap: 6 },
  top: { flexDirection: 'row', gap: 10 },
  texts: { flex: 1, gap: 2 },
  end: { alignItems: 'flex-end' },
  cells: { flexDirection: 'row', gap: 6 },
  cell: {
    flex: 1,
    alignItems: 'center',
    paddingHorizontal: 4,
    paddingVertical: 7,
    borderRadius: 10,
    backgroundColor: colors.chip,
  },
  strong: { backgroundColor: TINT.purple.bg },
  figure: { ...fonts.bodyBold, fontSize: 15, color: colors.text, fontVariant: ['tabular-nums'] },
  label: { ...fonts.body, fontSize: 12, color: colors.textMuted },
  doc: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
