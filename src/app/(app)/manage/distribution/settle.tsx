export { SettleScreenRoute as default } from '@/workspaces/distribution/settlement/settleScreen';
