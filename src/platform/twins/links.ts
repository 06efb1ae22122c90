import { phone } from './phone';

export async function openLink(url: string) {
  phone.links.push(url);
  return phone.opensLinks;
}
export const openSettings = async () => {};
