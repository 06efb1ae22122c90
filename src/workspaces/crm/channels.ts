import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

// Where leads come in by themselves.

export const CHANNEL_KINDS = ['website', 'whatsapp', 'meta', 'google', 'api'] as const;
export type ChannelKind = (typeof CHANNEL_KINDS)[number];
export const OWNER_MODES = ['fixed', 'round_robin', 'none'] as const;
/** What a lead from an advertisement gets. The first rule that fits counts. */
export type AdRule = {
  /** The advertisement's id, or a word of it. */
  match: string;
  modules: string | null;
  product: string | null;
  campaign_id: string | null;
  campaign: string | null;
};
export type ChannelFields = {
  kind: ChannelKind;
  name: string;
  is_active: boolean;
  source_id: string | null;
  campaign_id: string | null;
  /** Its name. */
  campaign: string | null;
  product: string | null;
  owner_mode: (typeof OWNER_MODES)[number];
  /** In their turn. */
  owner_ids: string[];
  notify_sms: boolean;
  meta_verify_token: string | null;
  google_key: string | null;
  /** Only messages from an advertisement make leads. */
  ads_only: boolean;
  wa_app_id: string | null;
  wa_config_id: string | null;
  /** The lead's field by the name of an incoming one. */
  field_map: Record<string, string>;
  ad_rules: AdRule[];
};
/** Secrets go only one way. Null leaves the stored one, an empty text deletes it. */
export type ChannelInput = ChannelFields & { meta_page_token: string | null; meta_app_secret: string | null };
export type ChannelRow = Pick<ChannelFields, 'kind' | 'name' | 'is_active' | 'owner_mode'> & {
  id: string;
  source_name?: string | null;
  owner_names?: (string | null)[] | null;
  received_count: number;
  last_received_at?: string | null;
};
export type IntakeChannel = ChannelRow &
  Omit<ChannelFields, 'ads_only'> & {
    ads_only?: boolean | null;
    /** Where its data are sent to. */
    url: string;
    meta_page_token_set: boolean;
    meta_app_secret_set: boolean;
    wa_connected?: boolean | null;
    wa_info?: {
      verified_name?: string | null;
      display_phone_number?: string | null;
      /** The number goes on working in the phone's own app. */
      coexistence?: boolean | null;
      connected_at?: string | null;
    } | null;
    log?:
      | {
          id: string;
          at: string;
          status: string;
          lead_id?: string | null;
          lead_doc_no?: string | null;
          error?: string | null;
          payload?: Record<string, unknown> | null;
        }[]
      | null;
  };

const PATH = '/crm/channels';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;
export const fetchChannels = (signal?: AbortSignal) => api<ChannelRow[]>(PATH, { signal });
export const fetchChannel = (id: string, signal?: AbortSignal) => api<IntakeChannel>(at(id), { signal });

/** What the phone doesn't keep until it is answered. */
type Secrets = Pick<ChannelInput, 'meta_page_token' | 'meta_app_secret' | 'meta_verify_token' | 'google_key'>;
const create = createsRecord({
  kind: 'crm_channel',
  of: (_: Omit<ChannelInput, keyof Secrets>) => 'all',
  list: (_, signal) => fetchChannels(signal),
  same: (there, { kind, name, is_active, owner_mode }) => sameFields(there, { kind, name, is_active, owner_mode }),
  send: (body, signal, secrets: Secrets | undefined) => post<{ id: string }>(PATH, { ...body, ...secrets }, { signal }),
});
/** Without an id a new one. The answer has the id. */
export const saveChannel = savesRecord(
  ({ meta_page_token, meta_app_secret, meta_verify_token, google_key, ...body }: ChannelInput) =>
    create(body, { meta_page_token, meta_app_secret, meta_verify_token, google_key }),
  (id, body) => put<{ id: string }>(at(id), body),
);

/** The address changes. After a failure that is no refusal it may have changed too: load the channel before it is shown. */
export const renewChannelToken = (id: string) => post<IntakeChannel>(at(id, '/new-token'));

export type ChannelTest = {
  name: string;
  phone: string;
  /** For WhatsApp: the advertisement's id or a word of it, empty for none. */
  ad?: string;
  message?: string;
};
/** "ignored": from no advertisement, so no lead. "chat": the number has an open lead. "repeat": the lead was there. */
export type ChannelTestResult = { status: string; lead_id?: string | null; doc_no?: string | null };
type Test = ChannelTest & { id: string };
const test = createsRecord({
  kind: 'crm_channel_test',
  of: ({ id }: Test) => id,
  list: async (id, signal) => {
    const { log } = await fetchChannel(id, signal);
    return (log ?? []).map((row) => ({ ...row, doc_no: row.lead_doc_no }));
  },
  same: ({ payload }, { phone }) => JSON.stringify(payload ?? '').includes(phone),
  send: ({ id, ...body }, signal) => post<ChannelTestResult>(at(id, '/test'), body, { signal }),
});
/** The answer or, after a lost one, what the channel's log tells of it. */
export const testChannel = (id: string, body: ChannelTest): Promise<ChannelTestResult> => test({ id, ...body });
