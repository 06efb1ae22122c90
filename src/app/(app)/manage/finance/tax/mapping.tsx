import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useSearcher } from '@/ui/useSearcher';
import { fetchTaxLov } from '@/workspaces/tax/lists';
import { type AccountTaxMapping, fetchTaxMapping } from '@/workspaces/tax/mapping';
import { AccountMapping, type Asked } from '@/workspaces/tax/setting/accountMapping';

const textOf = ({ code, name }: AccountTaxMapping) => [`${code} ${name}`];
const options = (prefix: string, codes: readonly string[] = []) =>
  codes.map((id) => ({ id, label: codeText(prefix, id) }));

/** Where each account stands in the financial statements and in the profit tax. */
export default function TaxMapping() {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const [typed, setTyped] = useState('');
  const query = useDeferredValue(typed);
  const [asked, setAsked] = useState<Asked | null>(null);
  const load = async () => {
    const [accounts, lov] = await Promise.all([fetchTaxMapping(), fetchTaxLov()]);
    return {
      accounts: accounts.filter((account) => !account.is_header),
      groups: options('tax.pts.', lov.profit_tax_statuses),
      lines: options('tax.fsl.', lov.fs_lines),
    };
  };
  const { data, error, refreshing, reload } = useFresh(load);
  const find = useSearcher(data?.accounts, textOf);
  return (
    <>
      <ListFrame
        items={data && find(query)}
        keyOf={(account) => account.id}
        row={(account) => (
          <AccountMapping
            account={account}
            groups={data?.groups ?? []}
            lines={data?.lines ?? []}
            edits={edits}
            reload={reload}
            onAsk={setAsked}
          />
        )}
        head={
          <>
            <Text style={kit.muted}>{t('tax.mapping_hint')}</Text>
            <SearchBox placeholder={t('mobile.acc3.gl.search_account')} value={typed} onChangeText={setTyped} />
          </>
        }
        error={error}
        errorAbove
        empty={t('mobile.tax4.no_counterparties')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      <PickerSheet
        visible={asked !== null}
        title={asked?.title ?? ''}
        options={asked?.options ?? []}
        selectedId={asked?.selected}
        onSelect={(code) => {
          setAsked(null);
          asked?.choose(code);
        }}
        onClose={() => setAsked(null)}
      />
    </>
  );
}
