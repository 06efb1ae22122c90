import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { type PickedFile, pickFile } from '@/core/files';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { fmtDate, joined, unbroken } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { faErr } from '@/workspaces/assets/errors';
import {
  importOpening,
  OPENING_TEMPLATE,
  type OpeningPreview,
  type OpeningRow,
  previewOpening,
} from '@/workspaces/assets/intake';
import { faultsByRow } from '@/workspaces/assets/intakeRules';
import { useFaDownload } from '@/workspaces/assets/kit';
import { amt, FA, fmtMonth } from '@/workspaces/assets/texts';

/** Takes over what the company owned before its books began here, from a workbook. */
export default function Opening() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const now = useToday();
  const [date, setDate] = useState('');
  const [file, setFile] = useState<PickedFile | null>(null);
  const [preview, setPreview] = useState<OpeningPreview | null>(null);
  const template = useFaDownload();
  const checking = useAction(faErr);
  const importing = useRecord(null, { errorText: faErr });
  const locked = checking.busy !== null || importing.busy !== null;
  const day = date || now;
  const error = checking.error ?? importing.refusal;

  const settle = () => {
    checking.setError(null);
    importing.refuse(null);
  };
  const pick = async () => {
    const picked = await pickFile();
    if (!picked) return;
    setFile(picked);
    setPreview(null);
    settle();
  };
  const check = async () => {
    if (!file) return;
    settle();
    setDate(day); // it stays the day that was checked, also after midnight
    await checking.run('check', async () => setPreview(await previewOpening(file, day)));
  };
  const commit = async () => {
    if (!file || !preview) return;
    settle();
    await importing.act(
      'import',
      () => importOpening(file, preview),
      (done) => {
        const count = (action: OpeningRow['action']) => preview.rows.filter((row) => row.action === action).length;
        const { created, completed, doc_no } = done ?? { created: count('create'), completed: count('complete') };
        tell(t('mobile.fa3.opening_short'), t('mobile.fa3.opening_done', { created, completed, doc: doc_no ?? '' }));
        leave(() => router.replace(`${FA}/register`));
      },
    );
  };
  const faults = faultsByRow(preview?.errors ?? []);
  const isReady = preview !== null && preview.errors.length === 0 && preview.count > 0;
  return (
    <View style={kit.fill}>
      <ListFrame
        items={preview?.rows ?? []}
        keyOf={({ row }) => String(row)}
        row={(row) => <RowCard row={row} fault={faults.get(row.row)} />}
        error={error}
        errorAbove
        empty={<View />}
        head={
          <>
            <Panel title={t('mobile.fa3.opening_title')}>
              <Text style={kit.muted}>{t('mobile.fa3.opening_hint')}</Text>
              <DateField
                sheet
                required
                label={t('mobile.fa3.opening_date')}
                value={day}
                disabled={locked}
                onChange={(picked) => {
                  setDate(picked);
                  setPreview(null);
                }}
              />
              <Text style={kit.text}>{`${t('mobile.fa3.file')}: ${file?.name ?? '—'}`}</Text>
              <View style={kit.wrap}>
                <Button
                  look="soft"
                  icon="download"
                  label={t('mobile.fa3.template')}
                  busy={template.busy !== null}
                  onPress={() => template.download(OPENING_TEMPLATE, 'esas-vesaitler-acilis.xlsx')}
                />
                <Button
                  look="soft"
                  icon="paperclip"
                  label={t('mobile.fa3.m.pick_file')}
                  disabled={locked}
                  onPress={pick}
                />
                <Button
                  icon="magnify-scan"
                  label={t('mobile.fa3.check_file')}
                  busy={checking.busy !== null}
                  disabled={!file || locked}
                  onPress={check}
                />
              </View>
              <Text style={kit.muted}>{t('mobile.fa3.opening_columns')}</Text>
            </Panel>
            {preview && <Sums preview={preview} />}
          </>
        }
      />
      <FooterButton
        label={t('mobile.fa3.import_confirm')}
        busy={importing.busy !== null}
        disabled={!isReady || locked}
        onPress={commit}
      />
    </View>
  );
}

function Sums({ preview }: { preview: OpeningPreview }) {
  const { t } = useTranslation();
  const { errors, opening_date } = preview;
  const [cost, accumulated, nbv] = [amt(preview.cost), amt(preview.accumulated), amt(preview.nbv)];
  return (
    <>
      <Panel gap={4}>
        <Pair label={t('mobile.fa3.rows')} value={preview.count} />
        <Pair label={t('mobile.fa3.cost')} value={cost} />
        <Pair label={t('mobile.fa3.accumulated')} value={accumulated} />
        <Pair label={t('mobile.fa3.nbv')} value={nbv} />
        <Pair
          bold="both"
          label={t('mobile.fa3.monthly_from', { month: fmtMonth(preview.start) })}
          value={amt(preview.monthly)}
        />
      </Panel>
      {errors.length > 0 ? (
        <Notice tone="red" text={t('mobile.fa3.import_has_errors', { n: errors.length })} />
      ) : (
        <Notice
          tone="green"
          text={unbroken(t('mobile.fa3.import_posting', { date: fmtDate(opening_date), cost, acc: accumulated, nbv }))}
        />
      )}
    </>
  );
}

function RowCard({ row, fault }: { row: OpeningRow; fault?: string }) {
  const { t } = useTranslation();
  const sum = (name: 'cost' | 'accumulated_short' | 'nbv' | 'monthly', value: OpeningRow['cost']) =>
    `${t(`mobile.fa3.${name}`)}: ${amt(value)}`;
  return (
    <Panel gap={4}>
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{`#${row.row} ${row.asset_no ?? ''}`.trim()}</Text>
        <Pill tone={row.action === 'create' ? 'green' : 'blue'} label={t(`mobile.fa3.import_action.${row.action}`)} />
      </View>
      <Text style={kit.strong}>{row.name || '—'}</Text>
      <Text style={kit.muted}>{joined(row.category, row.acquisition_date && fmtDate(row.acquisition_date))}</Text>
      <Text style={kit.text}>
        {unbroken(joined(sum('cost', row.cost), sum('accumulated_short', row.accumulated), sum('nbv', row.nbv)))}
      </Text>
      <Text style={kit.text}>
        {unbroken(
          joined(
            `${t('mobile.fa3.col.remaining_months')}: ${row.remaining_months ?? '—'}`,
            sum('monthly', row.monthly),
          ),
        )}
      </Text>
      {fault && <Text style={kit.error}>{fault}</Text>}
    </Panel>
  );
}
