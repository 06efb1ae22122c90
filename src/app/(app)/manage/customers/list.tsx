import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useCompanyModule } from '@/core/features';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { useUiHidden } from '@/core/uiLayout';
import { tell } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { type PickerOption, PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { toggledSet } from '@/ui/toggled';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import {
  customersExportPath,
  fetchBranchesSetting,
  fetchExpeditorOptions,
  fetchListBranchTypes,
  fetchListBusinesses,
  fetchRegionNames,
  listCustomersPage,
} from '@/workspaces/customers/customers';
import { BulkBar } from '@/workspaces/customers/list/bulkBar';
import { filterOf, type ListFilter, sentFilter, VIEWS } from '@/workspaces/customers/list/filter';
import { CustomerFilterChips } from '@/workspaces/customers/list/filterChips';
import { CustomerListRow } from '@/workspaces/customers/list/row';
import { fetchPriceLists } from '@/workspaces/customers/priceLists';

const ONCE = { focus: false };

/** What the list can be filtered by and what the user may do in it. */
function useListSetup() {
  const claims = useAuthStore((session) => session.claims);
  const hidden = useUiHidden('customer_list');
  const agentsOn = useCompanyModule('field');
  const branches = useFresh(fetchBranchesSetting, ONCE);
  const branchesOn = branches.data === true;
  const regions = useFresh(fetchRegionNames, ONCE).data ?? [];
  const priceLists = useFresh(hasPerm(claims, 'catalog.read') ? fetchPriceLists : null, ONCE).data ?? [];
  const agents = useFresh(agentsOn ? fetchExpeditorOptions : null, ONCE).data ?? [];
  const businesses = useFresh(branchesOn ? fetchListBusinesses : null, ONCE).data ?? [];
  const branchTypes = useFresh(branchesOn ? fetchListBranchTypes : null, ONCE).data ?? [];
  const writes = hasPerm(claims, 'customers.write');
  return {
    hidden,
    agentsOn,
    branchesOn,
    /** A link that asks for branches comes from a company that has them. */
    branchesLikely: branches.data ?? !branches.error,
    regions,
    priceLists,
    agents,
    businesses: businesses.map(({ customer_id, name }) => ({ id: customer_id, name })),
    branchTypes,
    adds: writes,
    imports: writes && !hidden('button.import'),
    exports: !hidden('button.export'),
    givesAgents: agentsOn && hasPerm(claims, 'customers.assign') && !hidden('button.bulk_assign'),
    givesPriceLists: priceLists.length > 0 && writes && !hidden('button.bulk_price_list'),
  };
}

export default function CustomersList() {
  const { t } = useTranslation();
  const router = useRouter();
  const { hidden, agentsOn, branchesOn, priceLists, imports, exports, ...setup } = useListSetup();
  const [filter, setFilter] = useState(filterOf(useParams<{ view?: string; business?: string; status?: string }>()));
  const set = (change: Partial<ListFilter>) => setFilter({ ...filter, ...change });
  const [text, setText] = useState('');
  const query = useDebounced(text);
  const [picked, setPicked] = useState<ReadonlySet<string> | null>(null); // null: not picking
  const [excelOpen, setExcelOpen] = useState(false);
  const [exporting, setExporting] = useState(false);
  const picks = setup.givesAgents || setup.givesPriceLists;

  const sent = sentFilter(filter, query, { branches: setup.branchesLikely, agents: agentsOn, hidden });
  const list = usePaged((offset) => listCustomersPage(sent, offset), JSON.stringify(sent));
  const { items } = list;

  useHeader({
    headerRight: () =>
      (imports || exports) && (
        <HeaderActions>
          <HeaderSquare
            icon={exporting ? 'progress-download' : 'microsoft-excel'}
            label={t('crm.excel')}
            onPress={() => setExcelOpen(true)}
          />
        </HeaderActions>
      ),
  });
  const excel = async (what: string | null) => {
    setExcelOpen(false);
    if (what === 'import') return router.navigate('/manage/customers/import');
    setExporting(true);
    await shareExcel(customersExportPath(sent), 'customers').catch((e) => tell(errorText(e)));
    setExporting(false);
  };
  const excelOptions: (PickerOption | false)[] = [
    exports && { id: 'export', label: t('mobile.cust3.list.export'), icon: 'file-download-outline', tint: 'green' },
    imports && { id: 'import', label: t('mobile.cust3.list.import'), icon: 'file-upload-outline', tint: 'blue' },
  ];

  const toggle = (id: string) => setPicked(toggledSet(picked ?? [], id));
  const allPicked = picked !== null && !!items?.length && items.every((c) => picked.has(c.id));
  const pickLoaded = () => {
    const next = new Set(picked);
    for (const { id } of items ?? []) allPicked ? next.delete(id) : next.add(id);
    setPicked(next);
  };
  const nameOfList = (id?: string | null) =>
    priceLists.length > 0 && id ? (priceLists.find((one) => one.id === id)?.name ?? '?') : undefined;
  // A business that is not among those offered has been chosen by a link; its branches know its name.
  const { business } = filter;
  const businesses =
    business && !setup.businesses.some((one) => one.id === business)
      ? [{ id: business, name: items?.[0]?.parent_customer_name ?? '…' }, ...setup.businesses]
      : setup.businesses;
  return (
    <View style={kit.page}>
      <ListFrame
        items={items}
        keyOf={(c) => c.id}
        row={(c) => (
          <CustomerListRow
            c={c}
            branchesOn={branchesOn}
            withExpeditor={agentsOn}
            priceListName={nameOfList(c.price_list_id)}
            picking={picked !== null}
            picked={picked?.has(c.id) ?? false}
            onPress={() =>
              picked ? toggle(c.id) : router.navigate({ pathname: '/manage/customers/[id]', params: { id: c.id } })
            }
            onLongPress={picks && !picked ? () => setPicked(new Set([c.id])) : undefined}
            onBranches={() => set({ view: 'branches', business: c.id, branch_type: null, status: 'all' })}
          />
        )}
        error={items?.length ? null : list.error}
        empty={t('mobile.mgmt.empty_customers')}
        refreshing={list.refreshing}
        onRefresh={() => list.reload(true)}
        onEnd={list.loadMore}
        more={list.loadingMore}
        head={
          <>
            {setup.adds && <AddButton label={t('mobile.customers_form.new_title')} to="/manage/customers/new" />}
            <SearchBox inset placeholder={t('mobile.cust3.list.search')} value={text} onChangeText={setText} />
            {branchesOn && !hidden('field.view_switch') && (
              <FilterChips
                options={VIEWS.map((key) => ({ key, label: t(`mobile.cust3.list.view_${key}`) }))}
                value={filter.view}
                onChange={(view) => set(view === 'businesses' ? { view, business: null, branch_type: null } : { view })}
              />
            )}
            <CustomerFilterChips
              filter={filter}
              set={set}
              switches={{ branches: branchesOn, agents: agentsOn, hidden }}
              regions={setup.regions}
              agents={setup.agents}
              businesses={businesses}
              branchTypes={setup.branchTypes}
              priceLists={priceLists}
            />
            <View style={styles.line}>
              <Text style={[kit.strong, kit.fill]}>{items && t('mobile.cust3.list.found', { count: list.total })}</Text>
              {picks && !picked && (
                <Tap onPress={() => setPicked(new Set())}>
                  <Text style={kit.link}>{t('mobile.cust3.bulk.pick')}</Text>
                </Tap>
              )}
              {picked && (
                <>
                  <Tap key={String(allPicked)} onPress={pickLoaded}>
                    <Text style={kit.link}>
                      {t(allPicked ? 'mobile.cust3.bulk.unpick_all' : 'mobile.cust3.bulk.pick_all')}
                    </Text>
                  </Tap>
                  <Tap onPress={() => setPicked(null)}>
                    <Text style={kit.link}>{t('common.cancel')}</Text>
                  </Tap>
                </>
              )}
            </View>
          </>
        }
      />
      {picked && picked.size > 0 && (
        <BulkBar
          ids={[...picked]}
          agents={setup.givesAgents ? setup.agents : null}
          priceLists={setup.givesPriceLists ? priceLists : null}
          reload={list.reload}
          onDone={() => setPicked(null)}
        />
      )}
      <PickerSheet
        visible={excelOpen}
        title={t('crm.excel')}
        options={excelOptions.filter((one) => one !== false)}
        onSelect={excel}
        onClose={() => setExcelOpen(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 24 },
});
