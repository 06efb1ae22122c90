import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { fmtDate, joined } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { toneOf } from '@/ui/theme';
import { km } from '@/workspaces/avto/numbers';
import { siteUrl, WO_TONE } from '@/workspaces/avto/serviceKit';
import type { PortalCar } from './cars';

// What the list of the customer's cars and a car's own page share.

/** How far the workshop is. */
export const CarStage = ({ stage }: { stage: string }) => (
  <Pill label={codeText('svcA.st_', stage)} tone={toneOf(WO_TONE, stage)} />
);

/** Leads to the estimate on the company's site; nothing without one. */
export function EstimateLink({ path }: { path: string | null | undefined }) {
  const { t } = useTranslation();
  const url = siteUrl(path);
  if (!url) return null;
  return (
    <Tap role="link" onPress={() => openLink(url)} style={s.link}>
      <Text style={kit.link}>{t('portal.view_estimate')} →</Text>
    </Tap>
  );
}

/** "Oil change · 12.03.2027 · 92.000 km" */
export const dueText = ({ title, due_date, due_km }: PortalCar['reminders'][0]) =>
  joined(title, due_date && fmtDate(due_date), !!due_km && km(due_km));

const s = StyleSheet.create({ link: { alignSelf: 'flex-start', minHeight: 32, justifyContent: 'center' } });
