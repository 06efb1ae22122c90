export { DeliverScreen as default } from '@/workspaces/consignment/deliver/deliverScreen';
