import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { ReportRow } from '@/ui/reportCards';
import type { ImportPreview } from '../leads';

type Row = ImportPreview['rows'][number];

/** What the check has found in a row, errors first. */
export function issuesOf({ errors, warnings, duplicate_row, duplicates }: Row): string[] {
  const { leads = [], customers = [] } = duplicates ?? {};
  const there = [...leads.map((one) => one.doc_no), ...customers.map((one) => one.doc_no || one.name)].filter(Boolean);
  const warned = (code: string) => {
    const text = codeText('crm.imp.w.', code);
    if (code === 'duplicate_in_file' && duplicate_row) return `${text} (${duplicate_row})`;
    return code === 'duplicate' && there.length > 0 ? `${text}: ${there.join(', ')}` : text;
  };
  return [...errors.map((code) => codeText('crm.imp.e.', code)), ...warnings.map(warned)];
}

/** A row of the sheet as it would be imported. */
export function ImportRow({ of, first }: { of: Row; first: boolean }) {
  const { t } = useTranslation();
  const { data, errors, warnings } = of;
  const text = (value: unknown) => (value ? String(value) : '');
  return (
    <ReportRow
      first={first}
      title={`${of.row}. ${joined(text(data.company), text(data.name)) || '—'}`}
      sub={joined(
        text(data.phone),
        of.source_name,
        of.status_name,
        of.owner_name,
        joined(...issuesOf(of)) || t('crm.imp.ok'),
      )}
      subLines={6}
      value={errors.length > 0 ? '✕' : warnings.length > 0 ? '!' : '✓'}
      valueRed={errors.length > 0}
    />
  );
}
