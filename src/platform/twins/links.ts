import { phone } from './phone';

export const openLink = async (url: string) => phone.links.push(url) > 0;
export const openSettings = async () => {};
