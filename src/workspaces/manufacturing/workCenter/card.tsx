import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { FormSection } from '@/ui/form';
import { fmtDate, fmtDateTime, joined, NONE, serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useOpenOrder } from '../openOrder';
import { woStatusText } from '../texts';
import type { WorkCenterCard } from '../workCenters';

/** What stands in a work centre, when it is serviced next, and what waits there to be done. */
export function CenterCard({ center: { equipment, next_maintenance: next, queue } }: { center: WorkCenterCard }) {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useMenuAllowed();
  const opens = allowed('/manufacturing/maintenance');
  const openOrder = useOpenOrder();
  return (
    <>
      <FormSection icon="cog-outline" title={t('mobile.mfg2.core.wc.equipment')}>
        {equipment.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.core.wc.no_equipment')}</Text>}
        {equipment.map(({ id, code, name, last_service_at }) => (
          <Text key={id} style={kit.text}>
            {joined(
              code,
              name,
              last_service_at && t('mobile.mfg2.core.wc.last_service', { d: fmtDate(last_service_at) }),
            )}
          </Text>
        ))}
      </FormSection>
      <FormSection icon="wrench-clock" title={t('mobile.mfg2.core.wc.next_maintenance')}>
        {next ? (
          <InnerRow
            first
            title={joined(next.req_no, next.title)}
            sub={joined(
              codeText('mobile.mfg2.core.wc.mkind_', next.kind),
              next.planned_start && fmtDateTime(next.planned_start),
              next.equipment_name,
            )}
            right={opens && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
            onPress={
              opens
                ? () => router.navigate({ pathname: '/manufacturing/maintenance/[id]', params: { id: next.id } })
                : undefined
            }
          />
        ) : (
          <Text style={kit.muted}>{t('mobile.mfg2.core.wc.no_maintenance')}</Text>
        )}
      </FormSection>
      <FormSection icon="format-list-checks" title={t('mobile.mfg2.core.wc.queue')}>
        {queue.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.core.wc.queue_empty')}</Text>}
        {queue.map((one, i) => (
          <InnerRow
            key={one.id}
            first={i === 0}
            title={joined(one.po_no, `${one.seq}. ${one.name}`)}
            sub={joined(
              one.product_name || NONE,
              `${serverQty(one.done_qty)} / ${serverQty(one.planned_qty)}`,
              woStatusText(one.status),
            )}
            right={openOrder(one.po_id) && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
            onPress={openOrder(one.po_id)}
          />
        ))}
        {allowed('/manufacturing/shopfloor') && (
          <Button
            leads
            tone="green"
            icon="factory"
            label={t('mobile.mfg2.core.wc.shopfloor')}
            onPress={() => router.navigate('/manufacturing/shopfloor')}
          />
        )}
      </FormSection>
    </>
  );
}
