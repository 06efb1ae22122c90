export { SettleScreenRoute as default } from '@/workspaces/consignment/settle/settleScreen';
