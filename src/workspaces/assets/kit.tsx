import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { PDF, shareDownload, XLSX } from '@/core/files';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useLink } from '@/ui/useLink';
import { faErr } from './errors';
import { type FaLists, useFaLists } from './lists';
import { amt, localName, taxGroupText } from './texts';

type Options = ComponentProps<typeof ListField>['options'];
/** The choices of each list as they are called. */
const OPTIONS: { [L in keyof FaLists]: (rows: FaLists[L]) => Options } = {
  categories: (rows) => rows.map((one) => ({ id: one.id, label: joined(one.code, localName(one)) })),
  accounts: (rows) => rows.map((one) => ({ id: one.id, label: `${one.code} ${localName(one)}` })),
  locations: (rows) => rows.map(({ id, name }) => ({ id, label: name })),
  employees: (rows) => rows.map(({ id, name }) => ({ id, label: name })),
  suppliers: (rows) => rows.map(({ id, name }) => ({ id, label: name })),
  cost_centers: (rows) => rows.map(({ id, name }) => ({ id, label: name })),
  tax_groups: (rows) => rows.map((code) => ({ id: code, label: taxGroupText(code) })),
};

type Props<L extends keyof FaLists> = {
  /** The list to choose from. */
  from: L;
  title: string;
  /** The id; the empty text for nothing. */
  value: string;
  onChange: (id: string) => void;
  /** What "nothing" is called where it can be chosen; the empty text shows a dash. */
  none?: string;
  /** Which of them are offered. */
  only?: (row: FaLists[L][number]) => boolean;
  /** What the chosen one is called, should the list lack it. */
  own?: string | null;
  required?: boolean;
  disabled?: boolean;
};

/** Chooses from one of the lists that all forms share. */
export function FaField<L extends keyof FaLists>({
  from,
  title,
  value,
  onChange,
  none,
  only,
  own,
  ...field
}: Props<L>) {
  const lists = useFaLists();
  const all = (lists.data?.[from] ?? []) as FaLists[L][number][];
  const options = OPTIONS[from]((only ? all.filter(only) : all) as never);
  return (
    <ListField
      {...field}
      list={lists}
      title={title}
      captioned
      options={[...(none === undefined ? [] : [{ id: null, label: none || '—' }]), ...withOwn(options, value, own)]}
      selectedId={value || (none === undefined ? undefined : null)}
      onSelect={(id) => onChange(id ?? '')}
      placeholder="—"
    />
  );
}

const FORMATS = {
  xlsx: { icon: 'file-excel-outline', mimeType: XLSX },
  pdf: { icon: 'file-pdf-box', mimeType: PDF },
} as const;
type Format = keyof typeof FORMATS;

/** These reports have the format in their path: "…/movement.pdf?start=…". */
export const asFile = (path: string, format: Format) => {
  const [report, query] = path.split('?');
  return `${report}.${format}${query === undefined ? '' : `?${query}`}`;
};

/** Shares a report as a workbook or on paper. `name`: of the file, without its ending. */
export function FaExports({ path, name }: { path: string; name: string }) {
  const { t } = useTranslation();
  const { busy, download } = useFaDownload();
  return (
    <View style={kit.wrap}>
      {(['xlsx', 'pdf'] as const).map((format) => (
        <Button
          key={format}
          size="s"
          look="soft"
          label={format === 'pdf' ? 'PDF' : t('mobile.fa3.excel')}
          icon={FORMATS[format].icon}
          busy={busy === format}
          disabled={busy !== null}
          onPress={() => download(asFile(path, format), `${name}.${format}`)}
        />
      ))}
    </View>
  );
}

/** One download at a time, told when it fails: `download(registerExcel(filter), 'esas-vesaitler.xlsx')`. */
export function useFaDownload() {
  const { t } = useTranslation();
  const [busy, setBusy] = useState<Format | null>(null);
  /** Gives whether it has worked. */
  const download = async (path: string, file: string) => {
    const format = file.endsWith('.pdf') ? 'pdf' : 'xlsx';
    setBusy(format);
    try {
      await shareDownload(path, file, FORMATS[format].mimeType);
      return true;
    } catch (e) {
      tell(t('mobile.fa3.m.export_failed'), faErr(e));
      return false;
    } finally {
      setBusy(null);
    }
  };
  return { busy, download };
}

/** What a disposal brings or costs. */
export function GainLine({ value }: { value: Amount }) {
  const { t } = useTranslation();
  const gain = numberOf(value);
  return (
    <Pair
      bold="both"
      label={t(gain < 0 ? 'mobile.fa3.loss' : 'mobile.fa3.gain')}
      value={amt(Math.abs(gain))}
      color={gain < 0 ? colors.danger : TINT.green.fg}
    />
  );
}

type EntryLinkProps = { label: string; id: string; number?: string | null };

/** Leads to an entry in the journal. */
export function EntryLink({ label, id, number }: EntryLinkProps) {
  const open = useLink()({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } });
  return (
    <Tap role="link" onPress={open}>
      <Text style={open ? kit.link : kit.muted}>{number ? `${label}: ${number}` : label}</Text>
    </Tap>
  );
}
