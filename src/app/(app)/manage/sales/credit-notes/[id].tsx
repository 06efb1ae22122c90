import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Note } from '@/ui/cards';
import { fmtDateTime, money, NONE } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { fonts, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { findCreditNote, openedCreditNote } from '@/workspaces/sales/creditNotes';

export default function CreditNoteDetail() {
  const { id, doc } = useParams<{ id: string; doc?: string }>();
  return <CreditNoteCard key={id} id={id} doc={doc ?? ''} />;
}

function CreditNoteCard({ id, doc }: { id: string; doc: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const mayOpen = useAuthStore((session) => hasPerm(session.claims, 'customers.read', 'customers.write'));
  const [passed] = useState(() => openedCreditNote(id));
  const fresh = useFresh(async () => ({ found: await findCreditNote(id, doc) }), { focus: false });
  const note = fresh.data?.found ?? passed;
  useHeader({ title: note?.doc_no || t('mobile.sales2.credit_note') });
  if (!note) {
    const missing = fresh.data ? t('mobile.mgmt.load_failed') : null;
    return <PageState error={fresh.error ?? missing} onRetry={async () => fresh.reload()} />;
  }

  const { customer_id: customer } = note;
  return (
    <PageScroll>
      <Panel>
        <Text style={kit.heading} selectable>
          {note.doc_no || NONE}
        </Text>
        <Text style={kit.muted}>{fmtDateTime(note.created_at)}</Text>
        <Text style={s.amount}>{money(note.amount)}</Text>
      </Panel>
      <Panel>
        <Pair label={t('mobile.sales2.customer')} value={note.customer_name || NONE} />
        <Pair label={t('mobile.sales2.phone')} value={note.customer_phone} none="hide" />
        <Pair
          label={t('mobile.sales2.cn_ref')}
          value={codeText('mobile.sales2.cn_ref_', note.ref_type ?? '')}
          none="hide"
        />
        <Pair
          label={t('mobile.sales2.cn_applied')}
          value={t(note.applied_to_receivable_id ? 'mobile.sales2.cn_applied_yes' : 'mobile.sales2.cn_applied_no')}
        />
      </Panel>
      <Note>{t('mobile.sales2.cn_hint')}</Note>
      {mayOpen && customer && (
        <ListRow
          avatar={note.customer_name || '?'}
          title={note.customer_name || NONE}
          subtitle={t('mobile.sales2.open_customer')}
          onPress={() => router.navigate({ pathname: '/manage/customers/[id]', params: { id: customer } })}
        />
      )}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  amount: { ...fonts.displayMedium, fontSize: 26, color: TINT.green.fg, fontVariant: ['tabular-nums'] },
});
