import { keysOf, newKey } from '@/core/mergeRows';
import type { AdRule, ChannelFields, ChannelInput, IntakeChannel } from '../channels';

/** The fields of a lead that an incoming one can fill. */
export const LEAD_FIELDS = [
  ...(['name', 'company', 'phone', 'email', 'city', 'product'] as const),
  ...(['voen', 'users_count', 'note', 'campaign', 'ad_name'] as const),
];

/** A secret is only ever typed anew: what is stored never comes back. */
export type Secret = { typed: string; removed: boolean };
const UNTOUCHED: Secret = { typed: '', removed: false };
/** An empty text removes what is stored, and null leaves it. */
const secretOf = ({ typed, removed }: Secret) => (removed ? '' : typed.trim() || null);

export type MapLine = { key: string; name: string; field: string | null };
export type RuleLine = AdRule & { key: string };
export type ChannelForm = Omit<ChannelFields, 'field_map' | 'ad_rules'> & {
  map: readonly MapLine[];
  rules: readonly RuleLine[];
  page_token: Secret;
  app_secret: Secret;
};

export const mapLine = (name = '', field: string | null = null): MapLine => ({ key: newKey(), name, field });
const NO_RULE: AdRule = { match: '', modules: null, product: null, campaign: null, campaign_id: null };
export const ruleLine = (rule = NO_RULE): RuleLine => ({ ...rule, key: newKey() });

export const NEW_CHANNEL: ChannelForm = {
  ...{ kind: 'website', name: '', is_active: true, source_id: null, campaign_id: null, campaign: null, product: null },
  ...{ owner_mode: 'fixed', owner_ids: [], notify_sms: false, meta_verify_token: null, google_key: null },
  ...{ ads_only: true, wa_app_id: null, wa_config_id: null },
  ...{ map: [], rules: [], page_token: UNTOUCHED, app_secret: UNTOUCHED },
};
const FIELDS = Object.keys(NEW_CHANNEL) as (keyof ChannelForm)[];

/** What the channel lacks is as in a new one. */
export function formOf(channel: IntakeChannel): ChannelForm {
  const map = Object.entries(channel.field_map ?? {});
  const rules = channel.ad_rules ?? [];
  const keys = keysOf(rules, ({ match }) => match);
  const known = FIELDS.map((name) => [name, (channel as Partial<ChannelForm>)[name] ?? NEW_CHANNEL[name]]);
  return {
    ...Object.fromEntries(known),
    map: map.map(([name, field]) => ({ ...mapLine(name, field), key: `of ${name}` })),
    rules: rules.map((rule, i) => ({ ...ruleLine(rule), key: keys[i] })),
  };
}

export function bodyOf({ map, rules, page_token, app_secret, ...form }: ChannelForm): ChannelInput {
  const { kind } = form;
  const named = map.map(({ name, field }) => [name.trim(), field]).filter(([name, field]) => name && field);
  return {
    ...form,
    name: form.name.trim(),
    meta_page_token: kind === 'meta' ? secretOf(page_token) : null,
    meta_app_secret: kind === 'meta' || kind === 'whatsapp' ? secretOf(app_secret) : null,
    field_map: Object.fromEntries(named), // an assignment would lose a field called "__proto__"
    ad_rules: rules.filter(({ match }) => match.trim()).map(({ key: _, ...rule }) => rule),
  };
}
