import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { isOpen, shiftFigures } from '@/workspaces/pos/shift/figures';
import { shiftTimes, varianceColor } from '@/workspaces/pos/shift/looks';
import { fetchShift } from '@/workspaces/pos/shifts';
import { useZReport } from '@/workspaces/pos/zReport';

const SECTIONS = ['sales', 'cash', 'allocation'] as const;

export default function ShiftDetail() {
  const { t } = useTranslation();
  const { id, who, where } = useParams<{ id: string; who?: string; where?: string }>();
  const { data: shift, error, reload } = useFresh(() => fetchShift(id), { question: id, focus: false });
  const { sharing, share } = useZReport();
  if (!shift) return <PageState error={error} onRetry={() => reload()} />;
  const figures = shiftFigures(shift);
  const open = isOpen(shift);
  return (
    <PageScroll
      foot={
        <FooterButton
          icon="file-pdf-box"
          label={t('mobile.pos2.shifts.z_report')}
          busy={sharing}
          onPress={() => share(id)}
        />
      }
    >
      <View>
        <Text style={kit.heading} numberOfLines={1} accessibilityRole="header">
          {joined(shift.cashier_name ?? who, shift.location_name ?? where) || t('mobile.pos2.shifts.title')}
        </Text>
        <Text style={kit.muted}>{shiftTimes(shift)}</Text>
        {shift.terminal_name && <Text style={kit.muted}>{shift.terminal_name}</Text>}
        <Pill label={t(`mobile.pos2.shifts.status_${open ? 'open' : 'closed'}`)} tone={open ? 'green' : 'grey'} />
      </View>
      {SECTIONS.map(
        (section) =>
          figures[section].length > 0 && (
            <View key={section} style={{ gap: 8 }}>
              <SectionLabel>{t(`mobile.pos2.shifts.${section}`)}</SectionLabel>
              <Panel gap={2}>
                {figures[section].map(({ key, value, strong, sign = 0 }) => (
                  <Pair
                    key={key}
                    label={t(`mobile.pos2.shifts.${key}`)}
                    value={value}
                    bold={strong ? 'both' : undefined}
                    color={varianceColor(sign)}
                    none="hide"
                  />
                ))}
              </Panel>
            </View>
          ),
      )}
      {shift.note && (
        <Panel>
          <Text style={kit.text}>{shift.note}</Text>
        </Panel>
      )}
    </PageScroll>
  );
}
