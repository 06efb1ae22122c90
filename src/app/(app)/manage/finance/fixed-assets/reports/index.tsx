import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { FA } from '@/workspaces/assets/texts';

/** The reports on the register. */
export default function ReportsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const open = (report: string) => () => router.navigate(`${FA}/reports/${report}`);
  const wraps = { lines: 2, subLines: 4 } as const;
  return (
    <PageScroll>
      <MenuGroup>
        <MenuRow
          {...wraps}
          first
          icon="swap-vertical"
          tint="blue"
          title={t('mobile.fa3.rep_movement')}
          subtitle={t('mobile.fa3.rep_movement_hint')}
          onPress={open('movement')}
        />
        <MenuRow
          {...wraps}
          icon="chart-timeline-variant"
          tint="green"
          title={t('mobile.fa3.rep_forecast')}
          subtitle={t('mobile.fa3.rep_forecast_hint')}
          onPress={open('forecast')}
        />
        <MenuRow
          {...wraps}
          icon="account-outline"
          tint="orange"
          title={t('mobile.fa3.rep_responsible')}
          subtitle={t('mobile.fa3.rep_responsible_hint')}
          onPress={open('responsible')}
        />
      </MenuGroup>
    </PageScroll>
  );
}
