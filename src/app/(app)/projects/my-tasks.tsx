import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { projectErr } from '@/workspaces/projects/errors';
import { type MyItem, mySections } from '@/workspaces/projects/mine/sections';
import { fetchMyTasks } from '@/workspaces/projects/myWork';
import { ITEM_ICON } from '@/workspaces/projects/texts';

/** What the signed-in user has to do in all projects. */
export default function MyTasks() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, refreshing, reload } = useFresh(fetchMyTasks, { errorText: projectErr });
  const sections = data && mySections(data, t);
  return (
    <LongPage
      head={
        data && (
          <Button
            look="soft"
            size="l"
            icon="alert-plus-outline"
            label={t('mobile.prj.report_issue')}
            onPress={() => router.navigate('/projects/issue/new')}
          />
        )
      }
      error={error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      waits={!data}
      empty={t('mobile.prj.nothing_mine')}
      emptyIcon="clipboard-check-outline"
    >
      {sections?.map(({ title, items }) => [
        <SectionLabel key={title}>{joined(title, String(items.length))}</SectionLabel>,
        <Rows key={`${title} rows`} rows={items} row={(item, first) => <ItemRow item={item} first={first} />} />,
      ])}
    </LongPage>
  );
}

function ItemRow({ item, first }: { item: MyItem; first: boolean }) {
  const router = useRouter();
  const { kind, title, project, due, overdue, pill, href } = item;
  const ink = overdue && { color: colors.danger };
  return (
    <InnerRow
      first={first}
      lead={<Icon name={ITEM_ICON[kind]} size={24} color={overdue ? colors.danger : colors.textMuted} />}
      title={title}
      right={<Icon name="chevron-right" size={22} color={colors.textMuted} />}
      onPress={() => router.navigate(href as Href)}
    >
      <Text style={[kit.muted, ink]}>{joined(project, due && fmtDate(due))}</Text>
      <View style={kit.wrap}>
        <Pill {...pill} />
      </View>
    </InnerRow>
  );
}
