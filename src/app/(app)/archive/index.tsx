import { useRouter } from 'expo-router';
import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { SearchBox } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { GroupedList } from '@/ui/groupedList';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import {
  type ArchiveFilter,
  archiveExportPath,
  fetchArchiveFiltered,
  fetchArchiveSummary,
} from '@/workspaces/archive/archive';
import { ArchiveRow, Chips, statusLabel, TypeChips, TypeTiles, typeLabel } from '@/workspaces/archive/kit';

type Scope = Pick<ArchiveFilter, 'customer_id' | 'supplier_id' | 'product_id' | 'batch_id'>;
type Chosen = Record<'doc_type' | 'date_from' | 'date_to' | 'status', string>;

export default function ArchiveScreen() {
  const { t } = useTranslation();
  const { doc_type = '', customer_id, supplier_id, product_id, batch_id } = useParams<ArchiveFilter>();
  const [scope, setScope] = useState<Scope>({ customer_id, supplier_id, product_id, batch_id });
  const [chosen, setChosen] = useState<Chosen>({ doc_type, date_from: '', date_to: '', status: '' });
  const [query, setQuery] = useState('');
  const [open, setOpen] = useState(false);
  const set = (change: Partial<Chosen>) => setChosen({ ...chosen, ...change });

  const filter: ArchiveFilter = { ...chosen, ...scope };
  const searched: ArchiveFilter = { ...filter, q: useDebounced(query.trim()) };
  const list = usePaged((offset) => fetchArchiveFiltered(searched, { offset }), JSON.stringify(searched), {
    focus: false,
  });
  const summary = useFresh(() => fetchArchiveSummary(filter), { watch: JSON.stringify(filter), focus: false });
  useArchiveHeader(searched);

  const filtered = Object.values(chosen).some(Boolean);
  return (
    <GroupedList
      list={list}
      keyOf={(doc) => doc.id}
      row={(doc, first) => <ArchiveRow doc={doc} showParty first={first} />}
      onRefresh={() => {
        list.reload(true);
        summary.reload();
      }}
      head={
        <>
          <Text style={kit.muted}>{t('mobile.arch3.intro')}</Text>
          <SearchBox inset placeholder={t('archive.search_placeholder')} value={query} onChangeText={setQuery} />
          <View style={[kit.wrap, s.line]}>
            <Tap onPress={() => setOpen(!open)}>
              <Text style={kit.link}>{`${t('mobile.arch3.filters')}${filtered ? ' •' : ''} ${open ? '▴' : '▾'}`}</Text>
            </Tap>
            {Object.values(scope).some(Boolean) && (
              <Tap onPress={() => setScope({})}>
                <Text style={[kit.link, { color: colors.danger }]}>{t('mobile.arch3.clear_scope')}</Text>
              </Tap>
            )}
            <Text style={kit.strong}>{list.items ? t('mobile.arch3.row_count', { count: list.total }) : '…'}</Text>
          </View>
          {open && <Filters chosen={chosen} set={set} />}
          <TypeTiles
            items={(summary.data?.by_type ?? []).map((one) => ({
              key: one.doc_type,
              title: joined(typeLabel(one.doc_type), String(one.documents)),
              value: money(one.total),
            }))}
            selected={chosen.doc_type}
            onPick={(key) => set({ doc_type: key === chosen.doc_type ? '' : key })}
          />
        </>
      }
    />
  );
}

/** A download tells a refusal by its number only, and the rest in words meant for nobody. */
function whyNoFile(t: TFunction, e: unknown) {
  if (e instanceof ApiError) return e.message;
  return /\b[45]\d\d\b/.test(String(e)) ? '' : t('mobile.common.no_connection');
}

function useArchiveHeader(filter: ArchiveFilter) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const asked = archiveExportPath(filter);
  const share = () => shareExcel(asked, 'archive').catch((e) => tell(t('mobile.arch3.export_failed'), whyNoFile(t, e)));
  useHeader({
    headerRight: () => (
      <HeaderActions>
        {hasPerm(claims, 'reports.view', 'sales.read') && (
          <HeaderSquare
            icon="chart-bar"
            label={t('mobile.arch3.report_short')}
            onPress={() => router.navigate('/archive/report')}
          />
        )}
        {hasPerm(claims, 'admin.settings') && (
          <HeaderSquare
            icon="upload"
            label={t('mobile.arch3.import_short')}
            onPress={() => router.navigate('/archive/import')}
          />
        )}
        <HeaderSquare icon="microsoft-excel" label={t('mobile.arch3.export_short')} onPress={share} />
      </HeaderActions>
    ),
  });
}

function Filters({ chosen, set }: { chosen: Chosen; set: (change: Partial<Chosen>) => void }) {
  const { t } = useTranslation();
  return (
    <Panel gap={10}>
      <Text style={kit.muted}>{t('archive.col.type')}</Text>
      <TypeChips value={chosen.doc_type} onChange={(doc_type) => set({ doc_type })} />
      <DateField
        clearable
        label={t('mobile.arch3.date_from')}
        value={chosen.date_from}
        onChange={(date_from) => set({ date_from })}
      />
      <DateField
        clearable
        label={t('mobile.arch3.date_to')}
        value={chosen.date_to}
        onChange={(date_to) => set({ date_to })}
      />
      <Text style={kit.muted}>{t('archive.col.status')}</Text>
      <Chips
        options={[
          { id: '', label: t('mobile.arch3.all_statuses') },
          ...['posted', 'draft'].map((id) => ({ id, label: statusLabel(id) })),
        ]}
        value={chosen.status}
        onChange={(status) => set({ status })}
      />
    </Panel>
  );
}

const s = StyleSheet.create({ line: { justifyContent: 'space-between', columnGap: 16 } });
