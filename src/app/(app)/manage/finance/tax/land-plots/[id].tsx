import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { deleteLandPlot, fetchLandPlot, type LandPlot, saveLandPlot } from '@/workspaces/tax/assets';
import { taxErr } from '@/workspaces/tax/errors';
import { useTaxLists } from '@/workspaces/tax/lists';
import { RegisterForm } from '@/workspaces/tax/registerForm';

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
  const plot = useForm(id ? () => fetchLandPlot(id) : null, toForm, START, { errorText: taxErr });
  const { form, set } = plot;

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
  return (
    <RegisterForm
      record={plot}
      title={t('tax.new_plot')}
      onSave={save}
      onDelete={({ id }) => plot.act('delete', () => deleteLandPlot(id), close)}
    >
      <FormSection icon="map-outline" title={t('tax.plot')}>
        <Field required label={t('tax.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field label={t('tax.cadastre_no')} value={form.cadastre} onChangeText={(cadastre) => set({ cadastre })} />
        <MoneyField label={t('tax.area')} value={form.area} onChange={(area) => set({ area })} />
        <FieldLabel>{t('tax.purpose')}</FieldLabel>
        <ChipSet
          options={codes('land_purposes', form.purpose)}
          value={form.purpose}
          onChange={(purpose) => set({ purpose })}
          labelOf={(code) => codeText('tax.land_purpose.', code)}
        />
        <FieldLabel>{t('tax.region')}</FieldLabel>
        <ChipSet
          options={codes('land_regions', form.region)}
          value={form.region}
          onChange={(region) => set({ region })}
          labelOf={(code) => codeText('tax.land_region.', code)}
        />
        <ToggleRow title={t('tax.exempt')} value={form.exempt} onChange={(exempt) => set({ exempt })} />
      </FormSection>
      <FormSection>
        <Field multiline label={t('tax.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </RegisterForm>
  );
}
