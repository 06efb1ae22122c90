import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DayField } from '@/ui/dayField';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { taxErr } from '@/workspaces/tax/errors';
import { backOf, fetchPurchaseEqaime, type PurchaseEqaime, savePurchaseEqaime } from '@/workspaces/tax/purchases';

export default function PurchaseScreen() {
  const { id = '', date } = useParams();
  return <Purchase key={`${id} ${date}`} id={id} date={date} />;
}

/** A purchase with the vendor's e-invoice. `date`: what the portal says, for one that has none yet. */
function Purchase({ id, date = '' }: { id: string; date?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useMenuAllowed();
  const now = useToday();
  const close = useClose(backOf(useParams().back) as Href);
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const toForm = ({ eqaime_no, eqaime_date }: PurchaseEqaime) => ({ no: eqaime_no ?? '', date: eqaime_date ?? date });
  const purchase = useForm(() => fetchPurchaseEqaime(id), toForm, { no: '', date }, { errorText: taxErr });
  const { data, form, set } = purchase;
  useHeader({ title: [t('tax.purchase'), data?.doc_no].filter(Boolean).join(' ') });
  const order = `/manage/purchasing/orders/${encodeURIComponent(id)}`;
  const save = () => {
    const body = { eqaime_no: form.no.trim() || null, eqaime_date: form.date || null };
    return purchase.act('save', () => savePurchaseEqaime(id, body), close);
  };
  return (
    <FormScreen
      saveLabel={t(edits ? 'common.save' : 'mobile.common.back')}
      onSave={edits ? save : close}
      record={purchase}
    >
      {data && (
        <Panel title={t('tax.purchase')}>
          <Pair label={t('tax.kind.supplier')} value={data.supplier.name} />
          <Pair label="VÖEN" value={data.supplier.voen} none="—" />
          <Pair label={t('tax.received')} value={fmtDate(data.received_at)} />
          <Pair label={t('tax.total')} value={money(data.total)} />
          <Pair label={t('tax.vat')} value={money(data.vat_total)} />
          {allowed(order) && (
            <Tap role="link" onPress={() => router.navigate(order as Href)}>
              <Text style={kit.link}>{t('tax.open_document')}</Text>
            </Tap>
          )}
        </Panel>
      )}
      <FormSection icon="file-document-outline" title={t('tax.eqaime')} subtitle={t('tax.eqaime_hint')}>
        <Field
          label={t('tax.eqaime_no')}
          value={form.no}
          onChangeText={(no) => set({ no })}
          autoCapitalize="characters"
          autoCorrect={false}
          editable={edits}
        />
        <DayField
          sheet
          label={t('tax.eqaime_date')}
          value={form.date}
          onChange={(picked) => set({ date: picked })}
          after="1999-12-31"
          until="2099-12-31"
          opens={now}
          disabled={!edits}
        />
      </FormSection>
      {data && (
        <Panel title={t('tax.lines')}>
          {data.lines.map(({ id, product, line_total, vat_rate, vat_amount, effective_vat_type }) => (
            <Pair
              key={id}
              label={product}
              sub={joined(
                `${numberOf(vat_rate)}%`,
                `${t('tax.vat')} ${money(vat_amount)}`,
                codeText('tax.vat_type.', effective_vat_type ?? 'none'),
              )}
              value={money(line_total)}
            />
          ))}
          {data.lines.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
        </Panel>
      )}
    </FormScreen>
  );
}
