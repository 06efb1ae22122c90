import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { shareDownload } from '@/core/files';
import { Note } from '@/ui/cards';
import { FieldBox } from '@/ui/fieldBox';
import { DateRangeSheet, rangeLabel } from '@/ui/filters';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { SelectField } from '@/ui/picker';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { type EqfKind, eqfBatchPath, fetchEqfKods, USUAL_KIND } from '@/workspaces/sales/eqf';
import { useApiErrorText } from '@/workspaces/sales/errors';

const optionOf = ({ kod, label }: EqfKind) => ({ id: kod, label: label && label !== kod ? `${kod} · ${label}` : kod });

/** The e-invoice files of all orders of a period, in one archive. */
export default function EqfExport() {
  const { t } = useTranslation();
  const today = useToday();
  const [picked, setPicked] = useState({ from: '', to: '' }); // an open end is that of this month so far
  const [kod, setKod] = useState(USUAL_KIND);
  const [open, setOpen] = useState(false);
  const [tried, setTried] = useState(false);
  const kinds = useFresh(fetchEqfKods, { focus: false, errorText: useApiErrorText() });
  const { busy, error, run } = useAction(() => t('mobile.sales2.eqfb.failed'));

  const from = picked.from || `${today.slice(0, 7)}-01`;
  const to = picked.to || today;
  const wrong = from > to;
  const download = () => {
    setTried(true);
    const path = eqfBatchPath({ date_from: from, date_to: to, kod });
    return run('download', () => shareDownload(path, `EQF_${kod}_${from}_${to}.zip`, 'application/zip'));
  };
  const wrongText = wrong ? t('mobile.sales2.f_range_bad') : null;
  return (
    <FormScreen
      saveLabel={t('mobile.sales2.eqfb.download')}
      onSave={download}
      saving={busy !== null}
      disabled={wrong}
      error={wrongText ?? error ?? (tried ? null : kinds.error)}
    >
      <FormSection
        icon="folder-zip-outline"
        title={t('mobile.sales2.eqfb.title')}
        subtitle={t('mobile.sales2.eqfb.hint')}
      >
        <FieldBox
          name={t('mobile.sales2.f_period')}
          label={t('mobile.sales2.f_period')}
          required
          text={rangeLabel(from, to)}
          end="calendar-month-outline"
          onPress={() => setOpen(true)}
        />
        <SelectField
          title={t('mobile.sales2.eqf_type')}
          captioned
          icon="file-document-outline"
          options={kinds.data?.length ? kinds.data.map(optionOf) : [{ id: kod, label: kod }]}
          selectedId={kod}
          onSelect={(id) => id && setKod(id)}
        />
        <Note>{t('mobile.sales2.eqfb.note')}</Note>
      </FormSection>
      <DateRangeSheet
        visible={open}
        from={from}
        to={to}
        onApply={(first, last) => {
          setOpen(false);
          setPicked({ from: first, to: last });
        }}
        onClose={() => setOpen(false)}
      />
    </FormScreen>
  );
}
