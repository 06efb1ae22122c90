import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Across, FormSection } from '@/ui/form';
import { fmtDateTime, joined, money, NONE, serverQty } from '@/ui/format';
import { Pair } from '@/ui/pair';
import type { MaintenanceRequest } from '../maintenance';

type Props = {
  request: MaintenanceRequest;
  /** Whether this user may move it on. */
  acts: boolean;
  busy: string | null;
  canFinish: boolean;
  onStart: () => Promise<unknown>;
  onFinish: () => Promise<unknown> | undefined;
  onCancel: () => Promise<unknown>;
};

/** How far the work is, and the next step. */
export function RequestFacts({ request, acts, busy, canFinish, onStart, onFinish, onCancel }: Props) {
  const { t } = useTranslation();
  const { status, downtime_min } = request;
  return (
    <FormSection
      icon="information-outline"
      title={joined(request.req_no, codeText('mobile.mfg2.qual.maint.status.', status))}
    >
      <Pair label={t('mobile.mfg2.qual.maint.started_at')} value={fmtDateTime(request.started_at)} />
      <Pair label={t('mobile.mfg2.qual.maint.finished_at')} value={fmtDateTime(request.finished_at)} />
      <Pair
        label={t('mobile.mfg2.qual.maint.downtime_min')}
        value={downtime_min === null ? NONE : `${serverQty(downtime_min)} ${t('mobile.mfg2.qual.maint.min')}`}
      />
      <Pair label={t('mobile.mfg2.qual.maint.parts_cost')} value={money(request.parts_cost)} />
      {acts && (
        <Across>
          {status === 'planned' ? (
            <Button
              tone="green"
              icon="play"
              label={t('mobile.mfg2.qual.maint.btn_start')}
              busy={busy === 'start'}
              onPress={onStart}
            />
          ) : (
            <Button
              tone="blue"
              icon="check"
              label={t('mobile.mfg2.qual.maint.btn_finish')}
              busy={busy === 'finish'}
              disabled={!canFinish}
              onPress={async () => onFinish()}
            />
          )}
          <Button
            look="soft"
            tone="red"
            label={t('mobile.mfg2.qual.maint.btn_cancel')}
            busy={busy === 'cancel'}
            onPress={onCancel}
          />
        </Across>
      )}
    </FormSection>
  );
}
