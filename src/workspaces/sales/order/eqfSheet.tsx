import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareDownload } from '@/core/files';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { ErrorLine } from '@/ui/errorLine';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { joined } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { Sending } from '@/ui/working';
import { ADVANCE, type EqfKind, eqfXmlPath, fetchEqfCheck, fetchEqfKods, USUAL_KIND } from '../eqf';
import { useApiErrorText } from '../errors';
import { storableName } from './attachments';

const REASONS = ['5', '6'] as const;
const START = { kod: USUAL_KIND, sebeb: REASONS[0] as (typeof REASONS)[number], ds: '', dn: '' };

type Props = { orderId: string; docNo: string; visible: boolean; onClose: () => void };

/** Gives the file by which the tax office gets the invoice of an order. What was chosen stays while the order is open. */
export function EqfSheet({ orderId, docNo, visible, onClose }: Props) {
  const { t } = useTranslation();
  const [invoice, setInvoice] = useState(START);
  return (
    <BottomSheet visible={visible} title={joined(t('mobile.sales2.eqf_title'), docNo)} onClose={onClose}>
      <Invoice
        orderId={orderId}
        docNo={docNo}
        invoice={invoice}
        onChange={(change) => setInvoice((last) => ({ ...last, ...change }))}
        onDone={onClose}
      />
    </BottomSheet>
  );
}

type InvoiceProps = {
  orderId: string;
  docNo: string;
  invoice: typeof START;
  onChange: (change: Partial<typeof START>) => void;
  onDone: () => void;
};

const optionOf = ({ kod, label }: EqfKind) => ({ id: kod, label: label ? `${kod} — ${label}` : kod });

function Invoice({ orderId, docNo, invoice, onChange, onDone }: InvoiceProps) {
  const { t } = useTranslation();
  const once = { focus: false, errorText: useApiErrorText() };
  const check = useFresh(() => fetchEqfCheck(orderId), { ...once, question: orderId });
  const kinds = useFresh(fetchEqfKods, once).data ?? [];
  const { busy, error, run } = useAction(() => t('mobile.sales2.file_failed'));
  const { kod, sebeb, ds, dn } = invoice;
  const open = useRef(true);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);

  const download = () =>
    run('download', async () => {
      const advance = kod === ADVANCE ? sebeb : undefined;
      const path = eqfXmlPath(orderId, { kod, ds: ds.trim(), dn: dn.trim(), sebeb: advance });
      await shareDownload(path, storableName(`EQF_${docNo || orderId}.xml`), 'application/xml');
      if (open.current) onDone(); // closed and opened again, it stays
    });
  return (
    <>
      {!check.data && <PageState inline error={check.error} onRetry={async () => check.reload()} />}
      {check.data && !check.data.ready && (
        <Panel fill="orange">
          <Text style={kit.strong}>{t('mobile.sales2.eqf_not_ready')}</Text>
          {check.data.issues.map(({ message }) => (
            <Text key={message} style={kit.text}>{`• ${message}`}</Text>
          ))}
        </Panel>
      )}
      {check.data?.ready && <Note tint="green">{t('mobile.sales2.eqf_ready')}</Note>}
      <Sending value={busy !== null}>
        <SelectField
          title={t('mobile.sales2.eqf_type')}
          captioned
          options={kinds.length > 0 ? kinds.map(optionOf) : [{ id: USUAL_KIND, label: USUAL_KIND }]}
          selectedId={kod}
          onSelect={(id) => id && onChange({ kod: id })}
        />
        {kod === ADVANCE && (
          <ChoiceChips
            label={t('mobile.sales2.eqf_sebeb')}
            options={REASONS}
            selected={sebeb}
            onSelect={(one) => onChange({ sebeb: one })}
            labelOf={(one) => t(`mobile.sales2.eqf_sebeb_${one}`)}
          />
        )}
        <Note>{t('mobile.sales2.eqf_corrected')}</Note>
        <Across>
          <Field
            label={t('mobile.sales2.eqf_ds')}
            autoCapitalize="characters"
            autoCorrect={false}
            value={ds}
            onChangeText={(text) => onChange({ ds: text })}
          />
          <Field
            label={t('mobile.sales2.eqf_dn')}
            autoCorrect={false}
            value={dn}
            onChangeText={(text) => onChange({ dn: text })}
          />
        </Across>
      </Sending>
      <SheetFoot>
        {error && <ErrorLine text={error} />}
        <Button
          icon="file-code-outline"
          label={t('mobile.sales2.eqf_download')}
          disabled={!check.data?.ready}
          busy={busy !== null}
          onPress={download}
        />
      </SheetFoot>
    </>
  );
}
