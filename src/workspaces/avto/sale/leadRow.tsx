import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined, unbroken } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, toneOf } from '@/ui/theme';
import type { ListedLead } from '../leads';
import { isOpenLead, LEAD_TONE } from '../salesKit';
import { ContactButtons } from './contact';
import { budgetText, leadName, stepText, wantedCar } from './leadTexts';

export const LeadPill = ({ stage }: Pick<ListedLead, 'stage'>) => (
  <Pill label={codeText('salesA.st_', stage)} tone={toneOf(LEAD_TONE, stage)} />
);

/** `onNoted`: a call or a message is in its history. */
export function LeadRow({ lead, onNoted }: { lead: ListedLead; onNoted: () => unknown }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, stage, source, customer, overdue } = lead;
  const step = stepText(t, lead);
  return (
    <View style={[kit.card, s.card, overdue && s.late]}>
      <Tap onPress={() => router.navigate(`/avto/sales/lead/${encodeURIComponent(id)}`)} style={s.texts}>
        <View style={kit.row}>
          <Text style={[kit.title, kit.fill]} numberOfLines={2}>
            {leadName(lead)}
          </Text>
          <LeadPill stage={stage} />
        </View>
        <Text style={kit.text} numberOfLines={2}>
          {unbroken(joined(wantedCar(lead), budgetText(t, lead), codeText('salesA.src_', source)))}
        </Text>
        {step !== '' && <Text style={[kit.muted, overdue && s.red]}>{step}</Text>}
      </Tap>
      {customer?.phone && isOpenLead(stage) && <ContactButtons lead={id} phone={customer.phone} onNoted={onNoted} />}
    </View>
  );
}

const s = StyleSheet.create({
  card: { padding: 12, gap: 10 },
  late: { borderColor: colors.danger },
  texts: { gap: 4 },
  red: { color: colors.danger },
});
