import { hasPerm, isExpeditor, useAuthStore } from '@/core/session';

/** Whether the user changes what stands in the shops from the office; an expeditor never does. */
export const useManagesDeposits = () =>
  useAuthStore(({ claims }) => hasPerm(claims, 'consignment.manage') && !isExpeditor(claims));
