import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChoiceChips, Field } from '@/ui/form';
import { NONE } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { orNull } from '@/ui/orNull';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { RadioLine } from '@/ui/tickBox';
import type { useRecord } from '@/ui/useRecord';
import { type AvtoLead, leadNote, leadStage, patchLead } from '../leads';
import { LOST_REASONS, type LostReason, type NextWhen } from '../salesKit';
import { instantOf } from './leadForm';
import { stepText } from './leadTexts';
import { WhenChips } from './whenChips';

// What is done with an open lead.

export type LeadRecord = ReturnType<typeof useRecord<AvtoLead>>;
type Props = { lead: AvtoLead; record: LeadRecord };

/** What was agreed to do next, and when. */
export function NextStepBox({ lead, record }: Props) {
  const { t } = useTranslation();
  const agreed = stepText(t, lead);
  /** `from`: what was agreed when the editor was opened. */
  const [edited, setEdited] = useState<{ text: string; when: NextWhen | null; from: string } | null>(null);
  const save = async () => {
    if (!edited) return;
    const { text, when } = edited;
    await record.act(
      'next',
      (now) => patchLead(lead.id, { next_action: orNull(text), next_action_at: instantOf(when) ?? now.next_action_at }),
      () => setEdited(null),
    );
  };
  return (
    <Panel title={t('salesA.next_action')} edge={lead.overdue ? colors.danger : undefined}>
      {edited ? (
        <Locked on={record.busy === 'next'}>
          {agreed !== edited.from && <Text style={kit.strong}>{agreed || NONE}</Text>}
          <Field
            placeholder={t('salesA.next_action_ph')}
            accessibilityLabel={t('salesA.next_action')}
            value={edited.text}
            onChangeText={(text) => setEdited({ ...edited, text })}
          />
          <WhenChips value={edited.when} onChange={(when) => setEdited({ ...edited, when })} />
          <Button label={t('avto.save')} busy={record.busy === 'next'} onPress={save} />
        </Locked>
      ) : (
        <>
          <Text style={[kit.text, lead.overdue && { color: colors.danger }]}>{agreed || NONE}</Text>
          <Tap onPress={() => setEdited({ text: lead.next_action ?? '', when: null, from: agreed })} style={s.link}>
            <Text style={kit.link}>{t('avto.edit')}</Text>
          </Tap>
        </>
      )}
    </Panel>
  );
}

const NOTE_KINDS = ['call', 'whatsapp', 'visit', 'note'] as const;

/** What was said, into the history. */
export function NotesBox({ lead, record }: Props) {
  const { t } = useTranslation();
  const [kind, setKind] = useState<(typeof NOTE_KINDS)[number]>('call');
  const [text, setText] = useState('');
  const said = text.trim();
  const add = () =>
    record.act(
      'note',
      () => leadNote(lead.id, kind, said),
      () => setText(''),
    );
  return (
    <Panel title={t('mobile.avto.what_said')}>
      <Locked on={record.busy === 'note'}>
        <ChoiceChips
          options={NOTE_KINDS}
          selected={kind}
          onSelect={setKind}
          labelOf={(one) => codeText('salesA.ev_', one)}
        />
        <Field
          multiline
          placeholder={t('salesA.note_ph')}
          accessibilityLabel={t('mobile.avto.what_said')}
          value={text}
          onChangeText={setText}
        />
        <Button
          look="soft"
          label={t('mobile.avto.add_note')}
          disabled={said === ''}
          busy={record.busy === 'note'}
          onPress={add}
        />
      </Locked>
    </Panel>
  );
}

/** Gives a lead up, and says why. */
export function LostBox({ lead, record }: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const [reason, setReason] = useState<LostReason | null>(null);
  const [note, setNote] = useState('');
  const close = () => {
    setOpen(false);
    setReason(null);
  };
  if (!open) {
    return (
      <Tap onPress={() => setOpen(true)} style={[s.link, s.middle]}>
        <Text style={[kit.link, { color: colors.danger }]}>{t('salesA.mark_lost')}</Text>
      </Tap>
    );
  }
  const busy = record.busy === 'stage';
  return (
    <Panel title={t('salesA.why_lost')}>
      <Locked on={busy}>
        <View accessibilityRole="radiogroup">
          {LOST_REASONS.map((one) => (
            <RadioLine
              key={one}
              label={codeText('salesA.lr_', one)}
              on={one === reason}
              onPress={() => setReason(one)}
            />
          ))}
        </View>
        <Field
          placeholder={t('avto.note')}
          accessibilityLabel={t('salesA.why_lost')}
          value={note}
          onChangeText={setNote}
        />
        <View style={kit.row}>
          <Button look="soft" label={t('avto.cancel')} onPress={close} style={kit.fill} />
          <Button
            tone="red"
            label={t('salesA.mark_lost')}
            disabled={reason === null}
            busy={busy}
            onPress={() => record.act('stage', () => leadStage(lead.id, 'lost', reason, orNull(note)), close)}
            style={kit.fill}
          />
        </View>
      </Locked>
    </Panel>
  );
}

const s = StyleSheet.create({
  link: { minHeight: 32, justifyContent: 'center', alignSelf: 'flex-start' },
  middle: { alignSelf: 'center' },
});
