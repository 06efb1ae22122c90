import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ask } from '@/ui/dialog';
import { fmtDate, joined, money, useStatusLabel } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Avatar, MenuGroup, MenuRow, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, statusTone, TINT, type Tone } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { purErr } from '@/workspaces/purchasing/errors';
import { settleAdvance } from '@/workspaces/purchasing/payments';
import { Ledger, OpenDebts } from '@/workspaces/purchasing/supplier/account';
import {
  activateSupplier,
  deactivateSupplier,
  fetchSupplier,
  fetchSupplierLedger,
  fetchSupplierOpenPayables,
  type SupplierProfile,
} from '@/workspaces/purchasing/suppliers';

const load = async (id: string) => {
  await settleAdvance(id);
  const vendor = await fetchSupplier(id);
  const [ledger, debts] = await Promise.all([
    fetchSupplierLedger(id).catch(() => []),
    fetchSupplierOpenPayables(id, vendor.name).catch(() => []),
  ]);
  return { vendor, ledger, debts };
};

export default function SupplierProfileScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const record = useRecord(() => load(id), {
    question: id,
    errorText: purErr,
    title: t('mobile.purchasing.po_action_failed'),
    terms: ({ vendor }) => vendor.status,
  });
  return (
    <RecordPage record={record}>
      {({ vendor, ledger, debts }) => (
        <>
          <Head vendor={vendor} />
          <Actions vendor={vendor} busy={record.busy !== null} act={record.act} />
          <OpenDebts debts={debts} />
          <Ledger entries={ledger} />
        </>
      )}
    </RecordPage>
  );
}

function Head({ vendor }: { vendor: SupplierProfile }) {
  const { t } = useTranslation();
  const statusLabel = useStatusLabel();
  const sums = vendor.financial_summary;
  const owed = numberOf(sums?.current_balance);
  const ahead = numberOf(sums?.available_advance);
  const terms = sums?.payment_terms ?? vendor.payment_terms;
  const { bank_name, bank_account, iban, address, notes, vat_code } = vendor;
  return (
    <>
      <Panel>
        <View style={kit.row}>
          <Avatar name={vendor.name} size={52} />
          <View style={kit.fill}>
            {vendor.doc_no && <Text style={kit.muted}>{vendor.doc_no}</Text>}
            <Text style={kit.heading}>{vendor.name}</Text>
            <Text style={kit.muted}>{joined(vendor.phone, vendor.contact_person) || '—'}</Text>
          </View>
        </View>
        <View style={kit.wrap}>
          <Pill label={statusLabel(vendor.status)} tone={statusTone(vendor.status)} />
          {vendor.voen && <Pill label={`VÖEN ${vendor.voen}`} tone="grey" />}
        </View>
      </Panel>
      <Panel gap={2}>
        <Pair
          bold="both"
          color={owed > 0 ? colors.warning : undefined}
          label={t('mobile.pur2.vendor.balance')}
          value={money(sums?.current_balance ?? 0)}
        />
        <Pair
          label={t('mobile.pur2.vendor.advance')}
          value={money(ahead)}
          color={ahead > 0 ? TINT.teal.fg : undefined}
        />
        <Pair label={t('mobile.pur2.vendor.unpaid_pos')} value={String(sums?.unpaid_purchase_orders ?? 0)} />
        <Pair label={t('mobile.pur2.vendor.last_payment')} value={fmtDate(sums?.last_payment_date)} />
        <Pair
          line="above"
          label={t('mobile.pur2.po.terms')}
          value={terms ? codeText('mobile.mgmt.terms_', terms) : '—'}
        />
        {sums?.currency && <Pair label={t('mobile.pur2.vendor.currency')} value={sums.currency} none="hide" />}
        {vat_code && <Pair label={t('mobile.pur2.vendor.vat_code')} value={vat_code} none="hide" />}
        <Pair label={t('mobile.pur2.vendor.po_count')} value={String(vendor.purchase_order_count ?? 0)} />
      </Panel>
      {(bank_name || bank_account || iban) && (
        <Panel gap={2}>
          <Pair icon="bank-outline" label={t('mobile.pur2.vendor.bank')} value={bank_name} none="hide" />
          <Pair label={t('mobile.pur2.vendor.bank_account')} value={bank_account} none="hide" />
          <Pair label="IBAN" value={iban} none="hide" />
        </Panel>
      )}
      {(address || notes) && (
        <Panel gap={4}>
          <Pair icon="map-marker-outline" label={t('mobile.vendors_form.address')} value={address} none="hide" />
          {notes ? <Text style={kit.text}>{notes}</Text> : null}
        </Panel>
      )}
    </>
  );
}

type Row = { icon: IconName; tint: Tone; title: string; subtitle?: string; onPress: () => unknown };

type ActionsProps = {
  vendor: SupplierProfile;
  busy: boolean;
  act: (name: string, work: () => Promise<unknown>) => Promise<unknown>;
};

function Actions({ vendor, busy, act }: ActionsProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const allowed = useMenuAllowed();
  const { id, name } = vendor;
  const active = vendor.status !== 'inactive';
  const writes = hasPerm(claims, 'vendors.write');
  const pays = hasPerm(claims, 'ap.write');
  const go = (to: string) => () => router.navigate(to as Href);
  const toggleActive = async () => {
    const question = { title: t('mobile.pur2.vendor.deactivate_q'), message: t('mobile.pur2.vendor.deactivate_q_msg') };
    const buttons = { yes: t('mobile.pur2.vendor.deactivate'), no: t('mobile.ui.cancel'), danger: true };
    if (active && !(await ask({ ...question, ...buttons }))) return;
    await act('active', () => (active ? deactivateSupplier(id) : activateSupplier(id)));
  };
  const toPayment = `/manage/purchasing/supplier-payments/new?supplier_id=${encodeURIComponent(id)}`;
  const rows: (Row | false)[] = [
    writes && {
      icon: 'pencil-outline',
      tint: 'purple',
      title: t('mobile.pur2.vendor.edit'),
      onPress: () => router.navigate({ pathname: '/manage/purchasing/vendors/[id]/edit', params: { id } }),
    },
    hasPerm(claims, 'po.write') &&
      active && {
        icon: 'clipboard-plus-outline',
        tint: 'blue',
        title: t('mobile.pur2.vendor.new_po'),
        onPress: go(`/manage/purchasing/new-order?supplier_id=${encodeURIComponent(id)}`),
      },
    pays &&
      numberOf(vendor.financial_summary?.current_balance) > 0 && {
        icon: 'cash-minus',
        tint: 'orange',
        title: t('mobile.pur2.vendor.pay'),
        subtitle: t('mobile.pur2.vendor.pay_sub'),
        onPress: go(toPayment),
      },
    pays &&
      active && {
        icon: 'cash-fast',
        tint: 'teal',
        title: t('mobile.pur2.vendor.advance_pay'),
        subtitle: t('mobile.pur2.vendor.advance_pay_sub'),
        onPress: go(`${toPayment}&advance=1`),
      },
    allowed('/archive/supplier') && {
      icon: 'archive-outline',
      tint: 'grey',
      title: t('mobile.arch3.supplier_title'),
      onPress: () => router.navigate({ pathname: '/archive/supplier/[id]', params: { id, name } }),
    },
    writes && {
      icon: active ? 'account-cancel-outline' : 'account-check-outline',
      tint: active ? 'red' : 'green',
      title: t(active ? 'mobile.pur2.vendor.deactivate' : 'mobile.pur2.vendor.activate'),
      onPress: toggleActive,
    },
  ] as (Row | false)[];
  const shown = rows.filter((row): row is Row => row !== false);
  if (shown.length === 0) return null;
  return (
    <MenuGroup>
      {shown.map((row, i) => (
        <MenuRow
          key={row.icon}
          {...row}
          lines={2}
          first={i === 0}
          disabled={busy}
          onPress={async () => row.onPress()}
        />
      ))}
    </MenuGroup>
  );
}
