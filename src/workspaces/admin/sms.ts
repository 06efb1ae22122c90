import { api, post, put } from '@/core/api';

type Texts = Record<string, string>;
export type SmsInput = {
  enabled: boolean;
  sender: string | null;
  notify_portal: boolean;
  notify_email: boolean;
  /** The company's own texts. */
  templates: Texts;
};
export type SmsSettings = SmsInput & {
  default_templates: Texts;
  /** The names that a template may use. */
  placeholders: Record<string, string[]>;
  /** A provider is connected. */
  has_config: boolean;
};
export type SmsMessage = {
  id: string;
  to_phone: string;
  status: string;
  created_at: string;
  body: string;
  error: string | null;
};

export const fetchSmsSettings = () => api<SmsSettings>('/sms/settings');
export const updateSmsSettings = (body: SmsInput) => put<SmsSettings>('/sms/settings', body);
export const fetchSmsMessages = () => api<SmsMessage[]>('/sms/messages?limit=100');
export const sendSmsTest = (to: string) => post<{ status: string }>('/sms/test', { to });
