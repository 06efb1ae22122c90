import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { fetchAllExpenseCategories } from '@/core/company/expenseCategories';
import { fetchExpenseAccounts } from '@/core/company/ledgerAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { errorIn } from '@/ui/errors';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { accountOptions } from '../options';
import type { InvoiceFromPo, InvoiceStatus, lineAmounts, SupplierInvoice } from '../supplierInvoices';
import { totalsOf } from './form';

export const invoiceErr = errorIn('mobile.fin2.si.err', 'mobile.fin2.err');

const TONES: Record<InvoiceStatus, Tone> = { draft: 'grey', posted: 'green', reversed: 'red', cancelled: 'red' };
export const statusText = (status: InvoiceStatus) => codeText('mobile.fin2.si.st_', status);
export const statusBadge = (status: InvoiceStatus) => ({ label: statusText(status), tone: TONES[status] ?? 'grey' });

/** Who may write supplier invoices. */
export const useWritesInvoices = () => useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post', 'ap.write'));

/** Where the invoice stands, and the documents that belong to it. */
export function InvoiceHead({ doc, order }: { doc: SupplierInvoice | null; order?: InvoiceFromPo | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useMenuAllowed();
  const from = doc ?? order;
  const orderText = `${t('mobile.fin2.si.from_po')} ${from?.po_doc_no ?? ''}`.trim();
  return (
    <Panel gap={6}>
      <Pill {...statusBadge(doc?.status ?? 'draft')} />
      {from?.po_id &&
        (allowed('/manage/purchasing/orders') ? (
          <Button
            size="s"
            look="soft"
            icon="cart-arrow-down"
            style={styles.order}
            label={orderText}
            leads
            onPress={() =>
              router.navigate({ pathname: '/manage/purchasing/orders/[id]', params: { id: from.po_id ?? '' } })
            }
          />
        ) : (
          <Text style={kit.text}>{orderText}</Text>
        ))}
      {doc?.payable_doc_no && <Text style={kit.text}>{`${t('mobile.fin2.si.payable')} ${doc.payable_doc_no}`}</Text>}
      {doc?.status === 'posted' && doc.paid != null && (
        <Text style={kit.text}>{`${t('mobile.fin2.si.paid')}: ${money(doc.paid)}`}</Text>
      )}
      {doc?.reverse_reason && (
        <Text style={kit.text}>{`${t('mobile.fin2.si.reversed_because')}: ${doc.reverse_reason}`}</Text>
      )}
    </Panel>
  );
}

const ONCE = { focus: false };

export function InvoiceFacts({ doc }: { doc: SupplierInvoice }) {
  const { t } = useTranslation();
  const accounts = useFresh(doc.account_id ? fetchExpenseAccounts : null, ONCE);
  const categories = useFresh(doc.category_id && !doc.category_name ? fetchAllExpenseCategories : null, ONCE);
  const account = accountOptions(accounts.data).find(({ id }) => id === doc.account_id);
  const category = doc.category_name || categories.data?.find(({ id }) => id === doc.category_id)?.name;
  return (
    <Panel gap={2}>
      <Pair label={t('mobile.fin2.si.supplier')} value={doc.supplier_name} none="—" />
      <Pair label={t('mobile.fin2.si.invoice_no')} value={doc.invoice_no} none="—" />
      <Pair label={t('mobile.fin2.si.invoice_date')} value={dmy(doc.invoice_date)} />
      <Pair label={t('mobile.fin2.si.due_date')} value={doc.due_date && dmy(doc.due_date)} none="hide" />
      <Pair label={t('mobile.fin2.si.eqaime')} value={doc.eqaime_serial} mono none="hide" />
      <Pair label={t('mobile.fin2.si.category')} value={category} none="—" />
      <Pair
        label={t('mobile.fin2.si.account')}
        value={doc.account_id ? account?.label : t('mobile.fin2.si.from_category')}
        none="—"
      />
      <Pair label={t('mobile.fin2.si.memo')} value={doc.memo} none="hide" />
    </Panel>
  );
}

export function InvoiceTotals({ lines }: { lines: readonly Parameters<typeof lineAmounts>[0][] }) {
  const { t } = useTranslation();
  const { net, vat, total } = totalsOf(lines);
  return (
    <Panel gap={2}>
      <Pair label={t('mobile.fin2.si.net_total')} value={money(net)} />
      <Pair label={t('mobile.fin2.si.vat_total')} value={money(vat)} />
      <Pair line="above" bold="both" label={t('mobile.fin2.si.total')} value={money(total)} />
    </Panel>
  );
}

const styles = StyleSheet.create({ order: { alignSelf: 'flex-start' } });
