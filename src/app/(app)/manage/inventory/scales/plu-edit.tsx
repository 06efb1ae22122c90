import { useTranslation } from 'react-i18next';
import { ToldError } from '@/core/sendOnce';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { errText } from '@/workspaces/catalog/errors';
import { hasPluCodes, noPlu, pluBody, pluDraft } from '@/workspaces/catalog/scale/drafts';
import { fetchPluItems, patchPlu } from '@/workspaces/catalog/scales';

const whyNot = errText('sc.err');

export default function PluEditScreen() {
  const { id } = useParams<{ id?: string }>();
  return <PluForm key={id} id={id} />;
}

/** What the scales know of one product. */
function PluForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/scales/plu');
  const load = async () => {
    const item = (await fetchPluItems()).find(({ product_id }) => product_id === id);
    if (!item) throw new ToldError(t('mobile.common.gone'));
    return item;
  };
  const record = useForm(load, pluDraft, noPlu, { errorText: whyNot });
  const { data: item, form, set } = record;
  const save = () => {
    const body = pluBody(form);
    if (!hasPluCodes(body)) return record.refuse(t('mobile.inv2.sc.err.not_numeric'));
    return record.act('save', (now) => patchPlu(now.product_id, body), close);
  };
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={record}>
      <FormSection icon="barcode" title={item?.name_az} subtitle={t('mobile.inv2.sc.plu_edit_sub')}>
        <Field
          label={t('mobile.inv2.sc.plu_code')}
          helper={t('mobile.inv2.sc.plu_code_hint')}
          maxLength={20}
          keyboardType="number-pad"
          value={form.plu_code}
          onChangeText={(plu_code) => set({ plu_code })}
        />
        <Field
          label={t('mobile.inv2.sc.product_code')}
          helper={t('mobile.inv2.sc.product_code_hint')}
          maxLength={20}
          keyboardType="number-pad"
          value={form.scale_product_code}
          onChangeText={(scale_product_code) => set({ scale_product_code })}
        />
        <Field
          label={t('mobile.inv2.sc.label_name')}
          helper={t('mobile.inv2.sc.label_name_hint')}
          maxLength={40}
          value={form.scale_label_name}
          onChangeText={(scale_label_name) => set({ scale_label_name })}
        />
        <Field
          label={t('mobile.inv2.sc.department')}
          placeholder={t('mobile.inv2.sc.dept_placeholder')}
          maxLength={40}
          value={form.scale_department}
          onChangeText={(scale_department) => set({ scale_department })}
        />
        <ToggleRow
          title={t('mobile.inv2.sc.active_for_scale')}
          value={form.active_for_scale}
          onChange={(active_for_scale) => set({ active_for_scale })}
        />
      </FormSection>
    </FormScreen>
  );
}
