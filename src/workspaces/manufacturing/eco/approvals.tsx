import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { detailOf } from '@/ui/errors';
import { Across, Field } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { type Eco, type EcoApproval, type EcoStage, ecoAction } from '../ecos';

const DECISION_TONE = { approved: 'green', rejected: 'red' } as const;

/** Whether the owner may approve although nobody else has. */
function isOverridable(e: unknown): boolean {
  const { code, can_override } = detailOf(e);
  const isRule = code === 'self_approval' || code === 'duplicate_approver';
  return e instanceof ApiError && e.status === 409 && isRule && can_override === true;
}

type Props = {
  eco: Eco;
  /** Whether this user may decide and move the order on. */
  acts: boolean;
  busy: string | null;
  act: (name: string, work: () => Promise<Eco>, after?: () => void) => Promise<unknown>;
};

/** Who has to approve a change, what they have decided, and what comes next. */
export function Approvals({ eco, acts, busy, act }: Props) {
  const { t } = useTranslation();
  const { id, status } = eco;
  const [asked, ask] = useState<EcoStage | null>(null); // the stage that only an override can approve
  const [reason, setReason] = useState('');
  const close = () => {
    ask(null);
    setReason('');
  };
  const decide = (action: 'approve' | 'reject', stage: EcoStage, override_reason?: string) => {
    const work = () =>
      ecoAction(id, { action, stage, ...(override_reason && { override_reason }) }).catch((e) => {
        if (action === 'approve' && !override_reason && isOverridable(e)) ask(stage);
        throw e;
      });
    return act(override_reason ? 'override' : `${action} ${stage}`, work, close);
  };
  const move = (action: 'submit' | 'apply') => act(action, () => ecoAction(id, { action }), close);
  return (
    <Panel title={t('mobile.mfg2.pln.eco.approvals')}>
      <Text style={kit.muted}>{t('mobile.mfg2.pln.eco.four_eyes_hint')}</Text>
      {eco.approvals?.map((approval) => (
        <Stage key={approval.stage} approval={approval}>
          {acts && status === 'pending' && !approval.decision && (
            <>
              <Across>
                <Button
                  look="soft"
                  tone="green"
                  icon="check"
                  label={t('mobile.mfg2.pln.eco.approve')}
                  busy={busy === `approve ${approval.stage}`}
                  onPress={() => decide('approve', approval.stage)}
                />
                <Button
                  look="soft"
                  tone="red"
                  icon="close"
                  label={t('mobile.mfg2.pln.eco.reject')}
                  busy={busy === `reject ${approval.stage}`}
                  onPress={() => decide('reject', approval.stage)}
                />
              </Across>
              {asked === approval.stage && (
                <>
                  <Text style={kit.muted}>{t('mobile.mfg2.pln.eco.override_hint')}</Text>
                  <Field
                    accessibilityLabel={t('mobile.mfg2.pln.eco.override_ph')}
                    placeholder={t('mobile.mfg2.pln.eco.override_ph')}
                    value={reason}
                    onChangeText={setReason}
                    maxLength={500}
                    multiline
                  />
                  <Button
                    tone="orange"
                    label={t('mobile.mfg2.pln.eco.override_approve')}
                    busy={busy === 'override'}
                    disabled={!reason.trim()}
                    onPress={() => decide('approve', approval.stage, reason.trim())}
                  />
                </>
              )}
            </>
          )}
        </Stage>
      ))}
      {acts && (status === 'draft' || status === 'rejected') && (
        <Button
          icon="send"
          label={t('mobile.mfg2.pln.eco.submit')}
          busy={busy === 'submit'}
          onPress={() => move('submit')}
        />
      )}
      {acts && status === 'approved' && (
        <Button
          tone="green"
          icon="play-circle-outline"
          label={t('mobile.mfg2.pln.eco.apply')}
          busy={busy === 'apply'}
          onPress={() => move('apply')}
        />
      )}
      <Text style={kit.muted}>{codeText('mobile.mfg2.pln.eco.flow_hint.', status, '')}</Text>
    </Panel>
  );
}

function Stage({ approval, children }: { approval: EcoApproval; children: ReactNode }) {
  const { t } = useTranslation();
  const { stage, decision, by, at, override_reason } = approval;
  return (
    <View style={[kit.divided, { gap: 8, paddingVertical: 10 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{codeText('mobile.mfg2.pln.eco.stage.', stage)}</Text>
        <Pill
          label={codeText('mobile.mfg2.pln.eco.decision.', decision ?? 'waiting')}
          tone={toneOf(DECISION_TONE, decision)}
        />
      </View>
      {by && <Text style={kit.muted}>{joined(by, at && fmtDateTime(at))}</Text>}
      {override_reason && (
        <Text style={kit.muted}>{t('mobile.mfg2.pln.eco.override_recorded', { reason: override_reason })}</Text>
      )}
      {children}
    </View>
  );
}
