import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { DraftStatus, FormDraft } from '../drafts';
import { hasInput, type QuickBuyDraft, totalOf } from './lines';

type Draft = FormDraft<QuickBuyDraft>;

const two = (n: number) => String(n).padStart(2, '0');
/** On the phone's own clock. */
const draftTime = (instant: string) => {
  const at = new Date(instant);
  return `${two(at.getDate())}.${two(at.getMonth() + 1)}, ${two(at.getHours())}:${two(at.getMinutes())}`;
};

type Props = {
  drafts: readonly Draft[];
  onRestore: (draft: Draft) => Promise<unknown>;
  onDiscard: (draft: Draft) => void;
};

/** Purchases begun earlier, on this phone or another. */
export function OtherDrafts({ drafts, onRestore, onDiscard }: Props) {
  const { t } = useTranslation();
  if (drafts.length === 0) return null;
  return (
    <Notice tone="orange">
      <Text style={kit.strong}>{t('mobile.misc4.qb.drafts_title', { n: drafts.length })}</Text>
      <Text style={kit.muted}>{t('mobile.misc4.qb.drafts_hint')}</Text>
      {drafts.map((draft) => {
        const { lines = [], invoiceNo = '' } = draft.payload;
        const facts = joined(
          draftTime(draft.updated_at),
          t('mobile.misc4.qb.draft_lines', { n: lines.filter(hasInput).length }),
          money(totalOf(lines)),
          invoiceNo.trim() && t('mobile.misc4.qb.draft_invoice', { no: invoiceNo.trim() }),
        );
        return (
          <View key={draft.id} style={{ gap: 6 }}>
            <Text style={kit.text}>{facts}</Text>
            <View style={kit.wrap}>
              <Button size="s" label={t('mobile.misc4.qb.draft_restore')} onPress={() => onRestore(draft)} />
              <Button
                size="s"
                look="line"
                tone="red"
                label={t('mobile.misc4.qb.draft_discard')}
                onPress={() => onDiscard(draft)}
              />
            </View>
          </View>
        );
      })}
    </Notice>
  );
}

const TEXT = {
  saving: 'draft_saving',
  too_many: 'draft_too_many',
  failed: 'draft_save_failed',
  saved: 'draft_saved',
} as const;

/** Whether what is on the screen is kept. */
export function DraftState({ status, savedAt }: { status: DraftStatus; savedAt: string | null }) {
  const { t } = useTranslation();
  if (status === 'idle') return null;
  const text = t(`mobile.misc4.qb.${TEXT[status]}`, { time: savedAt ? draftTime(savedAt) : '' });
  const look =
    status === 'saving' ? kit.muted : [kit.muted, { color: status === 'saved' ? TINT.green.fg : colors.warning }];
  return <Text style={look}>{status === 'saved' ? `✓ ${text}` : text}</Text>;
}
