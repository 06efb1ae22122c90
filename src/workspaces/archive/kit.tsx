import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { textOf } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money, qty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { readDecimal } from '@/ui/numbers';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import { type ArchiveDocument, archiveIcon, DOC_TYPES } from './archive';

export const typeLabel = (code: string) => textOf(`archive.type.${code}`, { defaultValue: code });
export const statusLabel = (code: string) => textOf(`archive.status.${code}`, { defaultValue: code });
export const batchStatus = (code: string) => textOf(`mobile.arch3.batch_status.${code}`, { defaultValue: code });

/** A quantity as the server sends it: a number or a decimal text. */
export const count = (value: Amount | null | undefined) =>
  qty(value == null || value === '' ? null : readDecimal(value));

/** Gives the text for the kind of a stock movement, live or archived. */
export function useKindLabel(): (kind: string) => string {
  const { t } = useTranslation();
  return (kind) =>
    kind === 'unexplained'
      ? t('mobile.arch3.tl.unexplained')
      : t([`archive.type.${kind}`, `inventory.tx_${kind}`, `stock_detail.kind_${kind}`] as never, kind);
}

const SOURCE = {
  archive: ['purple', 'archive.badge'],
  opening: ['blue', 'mobile.arch3.tl.golive'],
  unexplained: ['orange', 'mobile.arch3.tl.gap'],
} as const;

/** Where a movement comes from, unless it is from the company's own books. */
export function SourceMark({ source }: { source: string }) {
  const { t } = useTranslation();
  if (!Object.hasOwn(SOURCE, source)) return null;
  const [tone, text] = SOURCE[source as keyof typeof SOURCE];
  return <Pill tone={tone} label={t(text)} />;
}

type ChipsProps = { options: readonly { id: string; label: string }[]; value: string; onChange: (id: string) => void };

export const Chips = ({ options, value, onChange }: ChipsProps) => (
  <ChipSet
    options={options.map(({ id }) => id)}
    value={value}
    onChange={onChange}
    labelOf={(id) => options.find((option) => option.id === id)?.label ?? id}
    look="pill"
  />
);

/** Chips for document types; the first one, with the empty id, stands for all of them. */
export function TypeChips({
  types = DOC_TYPES,
  ...chips
}: { types?: readonly string[] } & Omit<ChipsProps, 'options'>) {
  const { t } = useTranslation();
  const all = { id: '', label: t('mobile.arch3.all_types') };
  return <Chips {...chips} options={[all, ...types.map((id) => ({ id, label: typeLabel(id) }))]} />;
}

type TypeTilesProps = {
  items: readonly { key: string; title: string; value: string; sub?: string }[];
  selected?: string;
  onPick?: (key: string) => void;
};

export const TypeTiles = ({ items, selected, onPick }: TypeTilesProps) =>
  items.length > 0 && (
    <Figures across={2}>
      {items.map(({ key, title, value, sub }) => (
        <Figure
          key={key}
          label={title}
          value={value}
          sub={sub}
          on={key === selected}
          onPress={onPick && (() => onPick(key))}
        />
      ))}
    </Figures>
  );

type MoreButtonProps = { shown: number; total: number; busy: boolean; onPress: Press; label?: string };

export function MoreButton({ shown, total, busy, onPress, label }: MoreButtonProps) {
  const { t } = useTranslation();
  if (shown >= total) return null;
  const text = label ?? t('mobile.arch3.more', { shown, total });
  return <Button look="soft" spin="label" label={text} busy={busy} onPress={onPress} />;
}

/** Rows with their places, for lists whose records have no id of their own. */
export const numbered = <T,>(rows: readonly T[], from = 0) => rows.map((row, i) => ({ at: from + i, row }));

type GroupedProps = { first: boolean; last: boolean; tint?: Tone; dim?: boolean; children: ReactNode };

/** One row of a card whose rows are drawn one by one, as a long list does it. */
export const Grouped = ({ first, last, tint, dim, children }: GroupedProps) => (
  <View style={[s.slice, first && s.top, last && s.bottom, tint && { backgroundColor: TINT[tint].bg }]}>
    <View style={dim && s.dim}>{children}</View>
  </View>
);

/** A card with rows from edge to edge. */
export const Group = ({ children }: { children: ReactNode }) => <View style={[kit.card, s.group]}>{children}</View>;

type ArchiveRowProps = { doc: ArchiveDocument; showParty?: boolean; first?: boolean };

export function ArchiveRow({ doc, showParty, first }: ArchiveRowProps) {
  const router = useRouter();
  const { icon, tone } = archiveIcon(doc.doc_type);
  return (
    <InnerRow
      first={first}
      lead={<IconTile icon={icon} tint={tone} size={36} />}
      title={`${typeLabel(doc.doc_type)} ${doc.doc_no ?? ''}`}
      sub={joined(fmtDate(doc.doc_date), showParty ? doc.counterparty_name : null, doc.location_name)}
      right={
        <View style={archStyles.end}>
          <Text style={kit.amount}>{money(doc.total)}</Text>
          {doc.status !== 'posted' && <Pill tone="grey" label={statusLabel(doc.status)} />}
        </View>
      }
      onPress={() => router.navigate({ pathname: '/archive/[id]', params: { id: doc.id } })}
    />
  );
}

type MovementRowProps = {
  title: string;
  notes: (string | null | undefined)[];
  source: string;
  out: boolean;
  quantity: Amount | null;
  price?: Amount | null;
  balance: Amount | null | undefined;
  first: boolean;
  /** The archived document behind the movement. */
  documentId?: string | null;
};

/** One movement of goods: what it was, and what it left. */
export function MovementRow({ title, notes, source, out, quantity, price, balance, ...p }: MovementRowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const id = p.documentId;
  return (
    <InnerRow
      first={p.first}
      title={title}
      right={
        <View style={archStyles.end}>
          <Text style={[kit.amount, out ? archStyles.out : archStyles.in]}>
            {(out ? '−' : '+') + count(quantity).replace('-', '')}
          </Text>
          {price != null && <Text style={kit.muted}>{money(price)}</Text>}
          <Text style={kit.muted}>{`${t('mobile.arch3.tl.balance')}: ${count(balance)}`}</Text>
        </View>
      }
      onPress={id ? () => router.navigate({ pathname: '/archive/[id]', params: { id } }) : undefined}
    >
      {notes.filter(Boolean).map((note) => (
        <Text key={note} style={kit.muted} numberOfLines={2}>
          {note}
        </Text>
      ))}
      <SourceMark source={source} />
    </InnerRow>
  );
}

/** What the archive's pages share besides the styles of the app. */
export const archStyles = StyleSheet.create({
  end: { alignItems: 'flex-end', maxWidth: '48%' },
  in: { color: TINT.green.fg },
  out: { color: colors.danger },
  warn: { ...fonts.bodyMedium, fontSize: 13.5, color: TINT.orange.fg },
});

const s = StyleSheet.create({
  group: { paddingHorizontal: 14 },
  slice: {
    paddingHorizontal: 14,
    backgroundColor: colors.surface,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: colors.border,
  },
  dim: { opacity: 0.55 },
  top: { borderTopWidth: 1, borderTopLeftRadius: 18, borderTopRightRadius: 18 },
  bottom: { borderBottomWidth: 1, borderBottomLeftRadius: 18, borderBottomRightRadius: 18 },
});
