export { SettleScreenRoute as default } from '@/workspaces/distribution/settle/settleScreen';
