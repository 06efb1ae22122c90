export { SignScreen as default } from '@/workspaces/distribution/deliver/signScreen';
