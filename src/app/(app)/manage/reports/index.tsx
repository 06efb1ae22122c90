import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { PageScroll } from '@/ui/pageScroll';
import { TileGroup } from '@/ui/tileGroup';
import { useFresh } from '@/ui/useFresh';
import { fetchBranchesSetting } from '@/workspaces/customers/customers';
import { REPORT_GROUPS, type Tile } from '@/workspaces/reports/hub';

/** Every report that the user may open. */
export default function ReportsHub() {
  const { t } = useTranslation();
  const { data: branches } = useFresh(fetchBranchesSetting); // one that did not come is asked for again on the way back
  return (
    <PageScroll>
      {REPORT_GROUPS.map(({ key, tiles }) => (
        <TileGroup
          key={key}
          label={t(`mobile.rep3.grp.${key}`)}
          tiles={(tiles as readonly Tile[])
            .filter((tile) => !tile.branches || branches)
            .map((tile) => ({ ...tile, title: codeText('mobile.rep3.r.', tile.key) }))}
        />
      ))}
    </PageScroll>
  );
}
