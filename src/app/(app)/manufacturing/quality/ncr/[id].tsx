import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { FormSection } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { isBadQty } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { fetchNcr, type Ncr, saveNcr } from '@/workspaces/manufacturing/ncrs';
import { OrderButton } from '@/workspaces/manufacturing/openOrder';
import { ProductChoice } from '@/workspaces/manufacturing/productField';
import { NcrFields } from '@/workspaces/manufacturing/quality/ncrFields';
import { type NcrForm, START, toBody, toForm } from '@/workspaces/manufacturing/quality/ncrForm';

export default function NcrScreen() {
  const { id } = useParams<{ id?: string }>();
  return <NcrCard key={id} id={id === 'new' ? undefined : id} />;
}

/** Goods that did not pass: what is wrong, what becomes of them, and what is done about it. */
function NcrCard({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const readOnly = !useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.quality'));
  const [saved, setSaved] = useState(false);
  const record = useForm(id ? () => fetchNcr(id) : null, toForm, START, { errorText: mfgErr });
  const { data, form } = record;
  useHeader({ title: id ? (data?.ncr_no ?? t('mobile.mfg2.qual.tab_ncr')) : t('mobile.mfg2.qual.new_ncr_title') });
  const set = (change: Partial<NcrForm>) => {
    setSaved(false);
    record.set(change);
  };
  const save = () => {
    setSaved(false);
    if (!form.title.trim()) return record.refuse(t('mobile.mfg2.qual.err_title'));
    if (isBadQty(form.qty_affected)) return record.refuse(t('mobile.crm2.bad_number'));
    if (form.capa_due === null) return record.refuse(t('mobile.mfg2.bad_date'));
    return record.act(
      'save',
      () => saveNcr(id, toBody(form)),
      (made) => {
        if (!id)
          return leave(() => router.replace({ pathname: '/manufacturing/quality/ncr/[id]', params: { id: made.id } }));
        record.reset();
        setSaved(true);
      },
    );
  };
  return (
    <ProductChoice>
      <FormScreen record={record} readOnly={readOnly} saveLabel={t('common.save')} onSave={save}>
        {saved && <Notice tone="green" text={t('mobile.mfg2.w3.saved')} onClose={() => setSaved(false)} />}
        {data && <Facts ncr={data} />}
        <Locked on={readOnly}>
          <NcrFields form={form} set={set} ncr={data} />
        </Locked>
      </FormScreen>
    </ProductChoice>
  );
}

function Facts({ ncr }: { ncr: Ncr }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { check_id, closed_at } = ncr;
  return (
    <FormSection
      icon="information-outline"
      title={joined(ncr.ncr_no, codeText('mobile.mfg2.qual.ncr_status.', ncr.status))}
    >
      <Text style={kit.muted}>{`${t('mobile.mfg2.qual.created')}: ${fmtDateTime(ncr.created_at)}`}</Text>
      {closed_at && <Text style={kit.muted}>{`${t('mobile.mfg2.qual.closed_at')}: ${fmtDateTime(closed_at)}`}</Text>}
      {check_id && (
        <Button
          look="soft"
          tone="grey"
          leads
          icon="check-decagram-outline"
          label={t('mobile.mfg2.qual.from_check', { no: ncr.check_no ?? '' })}
          onPress={() => router.navigate({ pathname: '/manufacturing/quality/checks/[id]', params: { id: check_id } })}
        />
      )}
      <OrderButton id={ncr.po_id} no={ncr.po_no} />
    </FormSection>
  );
}
