import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChipRow, FilterChip, PeriodChip } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { PagedList } from '@/ui/pagedList';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { type CreditNote, listCreditNotes, openCreditNote } from '@/workspaces/sales/creditNotes';

export default function CreditNotes() {
  const { q } = useParams<{ q?: string }>();
  return <List key={q} start={q ?? ''} />;
}

const ANY = { from: '', to: '' };

function List({ start }: { start: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const [typed, setTyped] = useState(start);
  const [period, setPeriod] = useState(ANY);
  const filter = { q: useDebounced(typed).trim(), date_from: period.from, date_to: period.to };
  const list = usePaged((offset) => listCreditNotes(filter, offset), JSON.stringify(filter));
  const open = (note: CreditNote) => {
    openCreditNote(note);
    router.navigate({
      pathname: '/manage/sales/credit-notes/[id]',
      params: { id: note.id, doc: note.doc_no ?? '' },
    });
  };
  return (
    <PagedList
      list={list}
      keyOf={({ id }) => id}
      row={(note) => (
        <ListRow
          icon="file-undo-outline"
          tint="green"
          title={`${note.doc_no || NONE} · ${note.customer_name || note.customer_phone || NONE}`}
          subtitle={joined(fmtDate(note.created_at), codeText('mobile.sales2.cn_ref_', note.ref_type ?? ''))}
          value={money(note.amount)}
          valueColor={TINT.green.fg}
          onPress={() => open(note)}
        />
      )}
      empty={t('mobile.sales2.cn_empty')}
      head={
        <>
          <SearchBox inset placeholder={t('mobile.sales2.cn_search')} value={typed} onChangeText={setTyped} />
          <ChipRow>
            <PeriodChip value={period} onChange={setPeriod} />
            {period.from + period.to !== '' && (
              <FilterChip label={t('mobile.sales2.f_clear')} onPress={() => setPeriod(ANY)} />
            )}
          </ChipRow>
          {list.items && <Text style={kit.strong}>{t('mobile.sales2.cn_count', { count: list.total })}</Text>}
        </>
      }
    />
  );
}
