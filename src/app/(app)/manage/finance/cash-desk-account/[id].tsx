import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import { type AccountLink, fetchMoneyNodes, setMoneyNodeAccount } from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { money } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { finErr } from '@/workspaces/finance/errors';
import { accountOptions } from '@/workspaces/finance/options';

const loadAccounts = async () =>
  (await fetchPostableAccounts()).filter((one) => one.type === 'asset' && !one.blocked && one.active);

export default function CashDeskAccountScreen() {
  const { id } = useParams<{ id: string }>();
  return <DeskAccount key={id} id={id} />;
}

/** The ledger account to which a place posts. */
function DeskAccount({ id }: { id: string }) {
  const { t } = useTranslation();
  const changes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post', 'admin.config'));
  const [picked, setPicked] = useState<string | null>(null);
  const nodes = useRecord(() => fetchMoneyNodes(), {
    errorText: finErr,
    terms: (all) => all.find((one) => one.id === id)?.account_id ?? null,
  });
  const accounts = useFresh(changes ? loadAccounts : null, { focus: false });
  const { busy } = nodes;
  const node = nodes.data?.find((one) => one.id === id);
  useHeader({ title: node ? t('mobile.fin2.da.title', { name: node.name }) : t('mobile.fin2.da.link') });
  if (!nodes.data) return <PageState error={nodes.error} onRetry={nodes.reload} />;
  if (!node) return <PageState error={t('mobile.fin2.cp.err.not_found')} />;

  const { account_code, account_name, account_id, gl_balance } = node;
  const sharing = nodes.data.filter((one) => one.active && account_code && one.account_code === account_code).length;
  const change = (name: string, link: AccountLink) =>
    nodes.act(
      name,
      () => setMoneyNodeAccount(node, link),
      (code) => {
        setPicked(null);
        tell(t('mobile.fin2.da.saved', { code }));
      },
    );
  return (
    <PageScroll refreshing={nodes.refreshing} onRefresh={() => nodes.reload(true)} error={nodes.refusal ?? nodes.error}>
      <Text style={kit.muted}>{t('mobile.fin2.da.hint')}</Text>
      <Panel title={t('mobile.fin2.da.current')}>
        <Text style={kit.text}>
          <Text style={fonts.monoBold}>{account_code}</Text>
          {` ${account_name ?? ''}`}
        </Text>
        <Text style={kit.muted}>{t('mobile.fin2.da.balance', { amount: money(gl_balance) })}</Text>
        {sharing > 1 && (
          <Notice
            tone="orange"
            icon="alert-outline"
            text={t('mobile.fin2.cb.shared', { code: account_code, count: sharing })}
          />
        )}
      </Panel>
      {changes && (
        <>
          <Panel title={t('mobile.fin2.da.create')}>
            <Text style={kit.muted}>{t('mobile.fin2.da.create_hint')}</Text>
            <Button
              label={t('mobile.fin2.da.create_btn')}
              busy={busy === 'create'}
              onPress={() => change('create', { create: true })}
            />
          </Panel>
          <Panel title={t('mobile.fin2.da.pick')}>
            <ListField
              list={accounts}
              title={t('mobile.fin2.da.pick')}
              icon="book-outline"
              placeholder="—"
              options={accountOptions(accounts.data)}
              selectedId={picked ?? undefined}
              onSelect={setPicked}
            />
            <Button
              label={t('common.save')}
              busy={busy === 'pick'}
              disabled={!picked}
              onPress={() => change('pick', { account_id: picked })}
            />
            {account_id && (
              <Button
                look="soft"
                label={t('mobile.fin2.da.reset')}
                busy={busy === 'reset'}
                onPress={() => change('reset', { account_id: null })}
              />
            )}
          </Panel>
        </>
      )}
      <Text style={kit.muted}>{t('mobile.fin2.da.note')}</Text>
    </PageScroll>
  );
}
