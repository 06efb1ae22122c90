export { SignScreen as default } from '@/workspaces/consignment/deliver/signScreen';
