import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { deleteLandPlot, fetchLandPlot, type LandPlot, saveLandPlot } from '@/workspaces/tax/assets';
import { taxErr } from '@/workspaces/tax/errors';
import { useTaxLists } from '@/workspaces/tax/lists';

const START = {
  name: '',
  cadastre: '',
  area: '',
  purpose: 'industrial',
  region: 'baku',
  exempt: false,
  note: '',
};
const toForm = ({ name, cadastre_no, area_m2, purpose, region, exempt, note }: LandPlot): typeof START => ({
  name,
  cadastre: cadastre_no ?? '',
  area: dec(area_m2),
  purpose,
  region,
  exempt,
  note: note ?? '',
});

export default function PlotScreen() {
  const { id } = useParams();
  return <Plot key={id} id={id === 'new' ? undefined : id} />;
}

function Plot({ id }: { id?: string }) {
  const { t } = useTranslation();
  const codes = useTaxLists();
  const close = useClose('/manage/finance/tax/land-plots');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const plot = useForm(id ? () => fetchLandPlot(id) : null, toForm, START, { errorText: taxErr });
  const { data, form, set } = plot;
  useHeader({ title: data?.name || t('tax.new_plot') });

  const save = () => {
    const { name, cadastre, area, note, ...rest } = form;
    if (isBadMoney(area)) return plot.refuse(t('mobile.crm2.bad_number'));
    const body = {
      ...rest,
      name: name.trim(),
      cadastre_no: cadastre.trim() || null,
      area_m2: dotted(area) || '0',
      note: note.trim() || null,
    };
    return plot.act('save', () => saveLandPlot(id, body), close);
  };
  const remove = async ({ id, name }: LandPlot) => {
    if (await ask({ title: t('common.delete'), message: name, yes: t('common.delete'), danger: true }))
      await plot.act('delete', () => deleteLandPlot(id), close);
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={plot}
      disabled={!edits || !form.name.trim()}
      onDelete={data && edits ? () => remove(data) : undefined}
      deleteLabel={t('common.delete')}
    >
      <FormSection icon="map-outline" title={t('tax.plot')}>
        <Field
          required
          label={t('tax.name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
          editable={edits}
        />
        <Field
          label={t('tax.cadastre_no')}
          value={form.cadastre}
          onChangeText={(cadastre) => set({ cadastre })}
          editable={edits}
        />
        <MoneyField label={t('tax.area')} value={form.area} onChange={(area) => set({ area })} editable={edits} />
        <FieldLabel>{t('tax.purpose')}</FieldLabel>
        <ChipSet
          options={codes('land_purposes', form.purpose)}
          value={form.purpose}
          onChange={(purpose) => set({ purpose })}
          labelOf={(code) => codeText('tax.land_purpose.', code)}
          disabled={!edits}
        />
        <FieldLabel>{t('tax.region')}</FieldLabel>
        <ChipSet
          options={codes('land_regions', form.region)}
          value={form.region}
          onChange={(region) => set({ region })}
          labelOf={(code) => codeText('tax.land_region.', code)}
          disabled={!edits}
        />
        <ToggleRow
          title={t('tax.exempt')}
          value={form.exempt}
          onChange={(exempt) => set({ exempt })}
          disabled={!edits}
        />
      </FormSection>
      <FormSection>
        <Field
          multiline
          label={t('tax.note')}
          value={form.note}
          onChangeText={(note) => set({ note })}
          editable={edits}
        />
      </FormSection>
    </FormScreen>
  );
}
