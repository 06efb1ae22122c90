/*
 * Builds a customer's page from one loaded summary plus details that may arrive separately. `Card`
 * gets both from `useCard`, works out the rights and from them the tabs, and hands the same data
 * down to the blocks. Everything above the tab strip is the head of a single list, and the rows of
 * that list are the pieces of the shown tab, so the whole page scrolls as one. The chosen tab, the
 * action sheet and the locating flag live in `Card`; the blocks change them through callbacks.
 */
import { Stack } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { keptSince } from '@/core/api';
import { useFeaturesStore } from '@/core/features';
import { useAuthStore } from '@/core/session';
import { useUiHidden } from '@/core/uiLayout';
import { textOf } from '@/i18n/i18n';
import { FitText } from '@/ui/fitText';
import { HeaderSquare } from '@/ui/header';
import { KeptNote } from '@/ui/keptNote';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useParams } from '@/ui/useParams';
import { ArchiveList } from '@/workspaces/archive/archiveList';
import { useOpen } from '@/workspaces/customers/useOpen';
import { useFieldInbox } from '@/workspaces/field/inbox';
import { usePosSettings } from '@/workspaces/pos/settings';
import { ActionSheet, Actions, captureLocation } from './actions';
import { AccountCard, InTransit, Links, Waiting } from './blocks';
import { CustomerCrm } from './crm';
import { DebtCard } from './debtCard';
import { depositTab } from './depositTab';
import { Head, Tiles } from './head';
import { historyTab, useHistory } from './historyTab';
import { ArchivedBanner, OfficeCustomerPanel } from './office/officePanel';
import { piece } from './pieces';
import { PortalAccess } from './portalAccess';
import { n, openDebts, rightsOf, type Tab, tabsOf, waitingOf } from './rules';
import { paymentsTab, salesTab } from './tradeTabs';
import { useCard } from './useCard';

/** The one page of a customer, for the agent in the shop and for the office. */
export function CustomerCard({ office = false }: { office?: boolean }) {
  const { id } = useParams<{ id: string }>();
  // The key makes React mount a new `Card` when the id changes, so the chosen tab, an open sheet
  // or a running locate of one customer is not carried over to the next.
  return <Card key={id} id={id} office={office} />;
}

/**
 * Subscribes to claims, module routes and point-of-sale settings separately and recomputes the
 * rights on each render, so a change in one of them reaches the tabs and buttons without reloading
 * the card.
 */
function useRights() {
  const claims = useAuthStore((session) => session.claims);
  const moduleRoutes = useFeaturesStore((features) => features.moduleRoutes);
  return rightsOf(claims, moduleRoutes, usePosSettings());
}

function Card({ id, office }: { id: string; office: boolean }) {
  const { t } = useTranslation();
  const open = useOpen();
  const rights = useRights();
  const hidden = useUiHidden('customer');
  const inbox = useFieldInbox((s) => s.items);
  // The rest pattern gathers what else `useCard` returns into `details`, which goes whole to the
  // head, the tiles and the tab builders.
  const { summary, error, refreshing, reload, reloadPortal, ...details } = useCard(id);
  // This holds the wish of the user, not necessarily the tab on screen; `tab` below is the one to
  // use for drawing.
  const [chosen, setChosen] = useState<Tab>('deposit');
  const [sheet, setSheet] = useState(false);
  const [locating, setLocating] = useState(false);

  const { profile, stores, portalUsers } = details;
  // Either source is enough. While `stores` is not there yet, the deposit rows of the summary
  // decide alone, and without a summary the answer is false.
  const hasDeposit = !!stores?.length || !!summary?.deposit.length;
  const tabs = tabsOf(rights, hasDeposit, details.hasArchive);
  // A wish that the tabs do not offer falls back to the first tab. With tabs sales and payments,
  // the initial 'deposit' shows sales; `chosen` itself is left as it was, so deposit comes up by
  // itself if that tab appears later.
  const tab = tabs.includes(chosen) ? chosen : tabs[0];
  // The second argument holds the history back until the summary is there and its tab is shown.
  // The call has to stay above the early return, because hooks must run in the same order on each
  // render.
  const history = useHistory(id, summary !== null && tab === 'history');
  if (!summary) return <PageState error={error} onRetry={() => reload()} />;

  // A customer without a name goes by the phone number; `Head` compares the two so that the number
  // is not printed twice.
  const name = summary.customer.name || summary.customer.phone || '';
  const pay = rights.pay ? () => open('/field/pay', { customer: id }) : undefined;
  // A press during a running capture returns at once. The card is reloaded just when
  // `captureLocation` reports success, so that the new place reaches the head, and the busy state
  // lasts until that reload is over.
  const locate = async () => {
    if (locating) return;
    setLocating(true);
    if (await captureLocation(id)) await reload();
    setLocating(false);
  };
  // Each press on a tab, the shown one included, puts the history filter back to 'all', so the
  // history opens unfiltered.
  const choose = (next: Tab) => {
    setChosen(next);
    history.setKind('all');
  };
  // The history pages are loaded apart from the card, so they need their own reload, and get it
  // just while their tab is shown. Neither reload waits for the other.
  const refresh = () => {
    reload(true);
    if (tab === 'history') history.reload();
  };
  const keptAt = keptSince(summary);
  const common = { id, name, open, rights };
  // Builders rather than finished lists: `pieces[tab]()` runs the shown one alone. As the builder
  // called changes with the tab, none may call a hook itself; hooks belong in the components they
  // return.
  const pieces = {
    deposit: () => depositTab({ id, summary, details, mayPay: rights.pay, open }),
    sales: () => salesTab({ id, name, summary, details, mayReturn: rights.pay, open }),
    payments: () => paymentsTab(summary, open),
    history: () => historyTab(history, open),
    archive: () => [piece('archive', <ArchiveList customerId={id} />)],
  };
  // The pieces are keyed elements already, so the list takes the key from the element and draws it
  // as it is. `DebtCard` stands in the head just for customers without a deposit, because the
  // deposit tab ends with its own and the debts would otherwise appear twice. `onLocate` of the
  // head opens the sheet; the capture starts from there.
  return (
    <>
      <Stack.Screen
        options={{
          headerRight: () => (
            <HeaderSquare icon="dots-horizontal" label={t('mobile.field.more')} onPress={() => setSheet(true)} />
          ),
        }}
      />
      <ListFrame
        items={pieces[tab]()}
        keyOf={(one) => one.key}
        row={(one) => one}
        gap={0}
        refreshing={refreshing}
        onRefresh={refresh}
        head={
          <>
            {keptAt && <KeptNote at={keptAt} />}
            <Head
              summary={summary}
              name={name}
              details={details}
              locating={locating}
              onLocate={rights.locate && !hidden('field.map_pin') ? () => setSheet(true) : undefined}
            />
            <Tiles summary={summary} details={details} hasDeposit={hasDeposit} />
            <Actions {...common} stores={stores} hasDeposit={hasDeposit} />
            {office && profile && <ArchivedBanner profile={profile} />}
            <Waiting
              amount={n(summary.totals.payments_pending_approval)}
              requests={waitingOf(inbox, id, name)}
              open={open}
            />
            <InTransit
              placements={details.inTransit}
              onConfirm={rights.deliver ? () => open('/field/deliver', { customer: id }) : undefined}
            />
            {profile && <AccountCard profile={profile} />}
            {office && profile && <OfficeCustomerPanel profile={profile} onChanged={() => reload()} />}
            <Links
              id={id}
              name={name}
              priceList={profile?.price_list_name}
              withTimeline={office && hasDeposit}
              open={open}
            />
            <CustomerCrm customerId={id} />
            {portalUsers && !hidden('section.portal_access') && (
              <PortalAccess
                customerId={id}
                users={portalUsers}
                mayEdit={rights.edit}
                reload={reloadPortal}
                onInvite={() => open('/manage/customers/portal-invite', { customer: id })}
              />
            )}
            {!hasDeposit && <DebtCard debts={openDebts(summary)} onPay={pay} />}
            <TabStrip tabs={tabs} shown={tab} onChoose={choose} />
          </>
        }
      />
      <ActionSheet {...common} visible={sheet} locating={locating} onClose={() => setSheet(false)} onLocate={locate} />
    </>
  );
}

/**
 * `shown` must be the resolved tab, or no tab would be marked when the wish is not on offer.
 * Labels are looked up by the tab's own name, so a new tab needs a text under `mobile.field.tab_`.
 */
function TabStrip({ tabs, shown, onChoose }: { tabs: readonly Tab[]; shown: Tab; onChoose: (tab: Tab) => void }) {
  return (
    <View style={s.tabs} accessibilityRole="tablist">
      {tabs.map((tab) => (
        <Tap
          key={tab}
          role="tab"
          plain
          on={tab === shown}
          style={[s.tab, tab === shown && s.on]}
          onPress={() => onChoose(tab)}
        >
          <FitText style={[s.label, tab === shown && s.labelOn]}>{textOf(`mobile.field.tab_${tab}`)}</FitText>
        </Tap>
      ))}
    </View>
  );
}

/**
 * A tab that is not chosen keeps a transparent border of the same 3 points, so choosing one
 * changes the colour and does not shift the label.
 */
const s = StyleSheet.create({
  tabs: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: colors.border },
  tab: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 3,
    borderBottomWidth: 3,
    borderBottomColor: 'transparent',
  },
  on: { borderBottomColor: colors.primary },
  label: { ...fonts.bodyMedium, fontSize: 14.5, color: colors.textMuted },
  labelOn: { ...fonts.bodyBold, color: colors.primary },
});
