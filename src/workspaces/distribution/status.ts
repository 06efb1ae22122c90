import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { pathAllowed, useFeaturesStore, workspaceAllowed } from '@/core/features';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import type { Tone } from '@/ui/theme';
import type { ConsignmentSettlement } from './settlements';

export const SETTLEMENT_TONE: Record<string, Tone | undefined> = {
  draft: 'grey',
  pending_approval: 'orange',
  posted: 'green',
  rejected: 'red',
  cancelled: 'grey',
};

export function useSettlementStatus() {
  useTranslation(); // again in another language
  return (status: string) => codeText('cons.status.', status);
}
export const settlementBadge = (status: string) => ({
  label: codeText('cons.status.', status),
  tone: SETTLEMENT_TONE[status] ?? ('blue' as const),
});

const APPROVAL = '/manager/approval/settlement';
/** Opens a count: the decision for those who may decide, the count itself for everybody else. */
export function useOpenSettlement() {
  const router = useRouter();
  const approves = useAuthStore(({ claims }) => hasPerm(claims, 'consignment.settlements.approve'));
  const reachable = useFeaturesStore(
    ({ moduleRoutes, disabled, paths }) =>
      workspaceAllowed(APPROVAL, moduleRoutes) && pathAllowed(APPROVAL, disabled, paths),
  );
  return ({ id, status }: Pick<ConsignmentSettlement, 'id' | 'status'>) =>
    status === 'pending_approval' && approves && reachable
      ? router.navigate({ pathname: '/manager/approval/[type]/[id]', params: { type: 'settlement', id } })
      : router.navigate({ pathname: '/manage/distribution/settle', params: { id } });
}
