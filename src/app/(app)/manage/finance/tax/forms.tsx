import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { BottomSheet } from '@/ui/bottomSheet';
import { SearchBox, ToggleRow } from '@/ui/form';
import { money, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { setParams, useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { useSearcher } from '@/ui/useSearcher';
import { taxErr } from '@/workspaces/tax/errors';
import { bare, kindOf } from '@/workspaces/tax/formLine/source';
import { SourceEditor } from '@/workspaces/tax/formLine/sourceEditor';
import {
  type FormLine,
  type FormLineField,
  fetchFormLines,
  type OfficialForm,
  type OfficialFormLines,
  officialForms,
  saveFormLine,
} from '@/workspaces/tax/forms';
import { OfficialFormButton } from '@/workspaces/tax/officialFormButton';
import { PeriodStepper } from '@/workspaces/tax/periodPage';
import { coercePeriod, defaultPeriod } from '@/workspaces/tax/periods';

export default function OfficialForms() {
  const { t } = useTranslation();
  const asked = useParams();
  const now = useToday();
  const { data: forms, error, reload } = useShared(officialForms);
  const form = forms?.find((one) => one.form === asked.form) ?? forms?.[0];
  if (!form) {
    const again = () => {
      officialForms.forget();
      return reload();
    };
    return <PageState error={forms ? t('mobile.tax4.forms.no_forms') : error} onRetry={again} />;
  }
  const period = asked.period ? coercePeriod(asked.period, form.period, now) : defaultPeriod(form.period, now);
  return <Lines forms={forms ?? []} form={form} period={period} />;
}

type Place = { line: FormLine; field: FormLineField };
const labelOf = ({ label }: FormLine) => [label];
const hasSource = ({ source }: FormLineField) => Boolean(source);
const keyOf = ({ line, field }: Place) => `${line.line_key} ${field.index}`;
const placesOf = ({ lines }: Pick<OfficialFormLines, 'lines'>) =>
  lines.flatMap((line) => line.fields.map((field) => ({ line, field })));

/** Where the figures of a declaration form come from, with what they are for a period. */
function Lines({ forms, form, period }: { forms: OfficialForm[]; form: OfficialForm; period: string }) {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const [typed, setTyped] = useState('');
  const query = useDeferredValue(typed).trim().toLowerCase();
  const [onlyUnmapped, setOnlyUnmapped] = useState(false);
  const [open, setOpen] = useState<Place | null>(null);
  const record = useRecord(() => fetchFormLines(form.form, period), {
    question: `${form.form} ${period}`,
    errorText: taxErr,
    terms: (now, place) => placesOf(now).find((one) => keyOf(one) === place)?.field.source ?? '',
  });
  const { data, error, refusal, refreshing, reload } = record;
  const find = useSearcher(data?.lines, labelOf);
  const named = new Set(find(query));
  const shown = data?.lines.filter(
    (line) =>
      (named.has(line) || line.code.toLowerCase().startsWith(query)) &&
      (!onlyUnmapped || !line.fields.every(hasSource)),
  );
  const save = (place: Place, source_key: string) =>
    record.act(
      keyOf(place),
      () => saveFormLine(form.form, { line_code: place.line.line_key, field: place.field.index, source_key }),
      () => setOpen(null),
    );
  return (
    <>
      <ListFrame
        items={shown ? placesOf({ lines: shown }) : null}
        keyOf={keyOf}
        row={(place) => (
          <Row
            place={place}
            data={data}
            onPress={
              edits
                ? () => {
                    record.refuse(null);
                    setOpen(place);
                  }
                : undefined
            }
          />
        )}
        head={
          <>
            <SelectField
              captioned
              title={t('mobile.tax4.forms.form')}
              options={forms.map((one) => ({ id: one.form, label: one.title }))}
              selectedId={form.form}
              onSelect={(chosen) => setParams({ form: chosen ?? undefined, period: undefined })}
            />
            <PeriodStepper
              frequency={form.period}
              period={period}
              onChange={(to) => setParams({ form: form.form, period: to })}
            />
            <OfficialFormButton form={form.form} period={period} />
            {data && (
              <Text style={kit.muted}>
                {t('mobile.tax4.forms.page_hint', { template: data.template, year: data.year })}
              </Text>
            )}
            <SearchBox placeholder={t('mobile.tax4.forms.search')} value={typed} onChangeText={setTyped} />
            <ToggleRow title={t('mobile.tax4.forms.only_unmapped')} value={onlyUnmapped} onChange={setOnlyUnmapped} />
            {data && (
              <Text style={kit.muted}>
                {t('mobile.tax4.forms.mapped_count', {
                  mapped: data.lines.filter(({ fields }) => fields.some(hasSource)).length,
                  total: data.lines.length,
                })}
              </Text>
            )}
            {!!data?.problems.length && <Notice tone="orange" text={data.problems.join(' · ')} />}
          </>
        }
        error={refusal ?? error}
        errorAbove
        empty={t('mobile.tax4.no_counterparties')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      <BottomSheet
        visible={open !== null}
        title={open ? `${open.line.code} ${open.line.label}` : ''}
        most="85%"
        scroll={false}
        onClose={() => setOpen(null)}
      >
        {open && data && (
          <SourceEditor
            source={open.field.source}
            catalogue={data.catalogue}
            accounts={data.accounts}
            saving={record.busy !== null}
            error={refusal}
            onSave={(source) => save(open, source)}
            onCancel={() => setOpen(null)}
          />
        )}
      </BottomSheet>
    </>
  );
}

function Row({ place, data, onPress }: { place: Place; data: OfficialFormLines | null; onPress?: () => void }) {
  const { t } = useTranslation();
  const { line, field } = place;
  const { source } = field;
  const kind = kindOf(source);
  const figure = data?.catalogue.find(({ key }) => key === source)?.label ?? source;
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }, !source && { borderColor: colors.warning }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, fonts.mono, kit.fill]}>
          {line.code}
          {line.sheet !== data?.lines[0].sheet && ` · ${line.sheet}`}
        </Text>
        <Text style={kit.amount}>{money(field.value)}</Text>
      </View>
      <Text style={kit.text}>{line.label || NONE}</Text>
      {line.fields.length > 1 && <Text style={kit.muted}>{field.caption || `#${field.index + 1}`}</Text>}
      {kind === 'none' ? (
        <Pill label={t('mobile.tax4.forms.unmapped')} tone="orange" />
      ) : (
        <Text style={kit.muted}>
          {kind === 'figure' ? figure : `${t(`mobile.tax4.forms.kind.${kind}`)}: ${bare(source ?? '')}`}
        </Text>
      )}
    </Tap>
  );
}
