import { type Href, useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import type { IconName } from '@/ui/icon';
import { LongPage, Rows } from '@/ui/longPage';
import { ReportRow } from '@/ui/reportCards';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { crmErr } from '@/workspaces/crm/errors';
import { LIST_NAMES, LISTS, type ListRow, rowFacts, rowsIn } from '@/workspaces/crm/lists';
import type { SettingsList } from '@/workspaces/crm/meta';
import { crmMeta, dealsMeta } from '@/workspaces/crm/setup';

const LINKS: [href: string, icon: IconName, tint: Tone, title: ParseKeys, sub: ParseKeys][] = [
  ['/crm/plans', 'package-variant-closed', 'purple', 'crm.deal.plans.title', 'crm.deal.plans.sub'],
  ['/crm/intake', 'inbox-arrow-down-outline', 'blue', 'crm.intake.title', 'crm.intake.sub'],
  ['/crm/settings/steps', 'stairs', 'green', 'crm.steps.title', 'mobile.crm2.steps.row_sub'],
  [
    ...(['/crm/settings/offer', 'file-document-edit-outline', 'orange'] as const),
    ...(['crm.deal.offer_set.title', 'mobile.crm2.offer.row_sub'] as const),
  ],
  ['/crm/settings/digest', 'weather-sunset-up', 'red', 'mgmt.digest.settings', 'mgmt.digest.settings_sub'],
];

/** How the company sells: its plans, channels and offers, and the lists that leads and deals choose from. */
export default function CrmSettings() {
  const { t } = useTranslation();
  const router = useRouter();
  const crm = useShared(crmMeta, { focus: true, errorText: crmErr });
  const deals = useShared(dealsMeta, { focus: true, errorText: crmErr });
  const there = crm.data && deals.data && { crm: crm.data, deals: deals.data };
  const reload = () => {
    crm.reload(true);
    deals.reload(true);
  };
  return (
    <LongPage
      head={
        <MenuGroup>
          {LINKS.map(([href, icon, tint, title, sub], i) => (
            <MenuRow
              key={href}
              icon={icon}
              tint={tint}
              title={t(title)}
              subtitle={t(sub)}
              lines={2}
              subLines={2}
              first={i === 0}
              onPress={() => router.navigate(href as Href)}
            />
          ))}
        </MenuGroup>
      }
      error={crm.error ?? deals.error}
      refreshing={crm.refreshing || deals.refreshing}
      onRefresh={reload}
    >
      {there &&
        LIST_NAMES.map((list) => {
          const { title, hint } = LISTS[list];
          return [
            <SectionLabel key={list}>{t(title)}</SectionLabel>,
            hint && (
              <Text key={hint} style={kit.muted}>
                {t(hint)}
              </Text>
            ),
            <Rows
              key={`${list} rows`}
              rows={rowsIn(list, there)}
              row={(row, first) => <Row list={list} row={row} first={first} />}
            />,
            <Button
              key={`${list} add`}
              leads
              look="line"
              icon="plus"
              label={t('crm.set.add')}
              onPress={() => router.navigate({ pathname: '/crm/settings/item', params: { list } })}
            />,
          ];
        })}
    </LongPage>
  );
}

type RowProps = { list: SettingsList; row: ListRow; first: boolean };

function Row({ list, row, first }: RowProps) {
  const router = useRouter();
  const { id, name } = row;
  return (
    <ReportRow
      first={first}
      title={name}
      sub={rowFacts(row)}
      onPress={() => router.navigate({ pathname: '/crm/settings/item', params: { list, id } })}
    />
  );
}
