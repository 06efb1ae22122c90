export { DeliverScreen as default } from '@/workspaces/distribution/deliver/deliverScreen';
