import { usePathname } from 'expo-router';

/** Settling, delivering and signing stay in the workspace in which they were begun. */
export const useDepositFlowBase = () =>
  usePathname().startsWith('/manage/distribution') ? ('/manage/distribution' as const) : ('/field' as const);
