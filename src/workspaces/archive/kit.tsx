import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { type ArchiveDocument, archiveIcon, DOC_TYPES } from './archive';

export const typeLabel = (code: string) => codeText('archive.type.', code);
export const statusLabel = (code: string) => codeText('archive.status.', code);
export const batchStatus = (code: string) => codeText('mobile.arch3.batch_status.', code);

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

/** What opens an archived document from a row; nothing where there is none. */
export function useOpenDocument(): (id: string | null | undefined) => (() => void) | undefined {
  const router = useRouter();
  return (id) => (id ? () => router.navigate({ pathname: '/archive/[id]', params: { id } }) : undefined);
}

/** What the archive's pages share besides the styles of the app. */
export const archStyles = StyleSheet.create({
  end: { alignItems: 'flex-end', maxWidth: '48%' },
  in: { color: TINT.green.fg },
  out: { color: colors.danger },
  warn: { ...fonts.bodyMedium, fontSize: 13.5, color: TINT.orange.fg },
});
