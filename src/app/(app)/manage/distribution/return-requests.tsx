import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, isExpeditor, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { useFresh } from '@/ui/useFresh';
import { useWorking } from '@/ui/working';
import { ReturnRequestCard } from '@/workspaces/distribution/return/requestCard';
import { fetchReturnRequests, RETURN_STATUSES, type ReturnStatus } from '@/workspaces/distribution/returnRequests';

export default function ReturnRequests() {
  const { t } = useTranslation();
  const [status, setStatus] = useState<ReturnStatus>('pending');
  const working = useWorking();
  const decides = useAuthStore(({ claims }) => hasPerm(claims, 'consignment.returns.approve') && !isExpeditor(claims));
  const { data, error, refreshing, reload } = useFresh(() => fetchReturnRequests(status), { question: status });
  return (
    <ListFrame
      items={data}
      keyOf={(request) => request.id}
      row={(request) => <ReturnRequestCard request={request} decides={decides} reload={reload} />}
      head={
        <>
          <Notice tone="grey" icon="information-outline" text={t('cons.rr.hint')} />
          <ChipSet
            look="segment"
            options={RETURN_STATUSES}
            value={status}
            onChange={setStatus}
            labelOf={(one) => codeText('cons.rr.status.', one)}
            disabled={working}
          />
        </>
      }
      error={error}
      errorAbove
      empty={t('cons.rr.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
