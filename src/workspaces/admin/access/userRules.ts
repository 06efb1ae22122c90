import { signInPhone } from '@/core/phone';
import type { TextKey } from '@/i18n/keys';
import type { Role } from '../roles';
import { USER_TYPES, type UserAccount, type UserInput, type UserType } from '../users';

export type UserForm = {
  type: UserType;
  name: string;
  phone: string;
  email: string;
  password: string;
  pin: string;
  hasPin: boolean;
  active: boolean;
  location: string | null;
  /** Those that the account has. */
  roles: string[];
  /** What was changed of them here, by role. */
  ticked: Readonly<Record<string, boolean>>;
};

export const NEW_USER: UserForm = {
  type: 'manager',
  name: '',
  phone: '',
  email: '',
  password: '',
  pin: '',
  hasPin: false,
  active: true,
  location: null,
  roles: [],
  ticked: {},
};

export const userForm = (user: UserAccount): UserForm => ({
  type: user.role,
  name: user.name ?? '',
  phone: user.phone ?? '',
  email: user.email ?? '',
  password: '',
  pin: '',
  hasPin: user.has_pin,
  active: user.is_active,
  location: user.location_id ?? null,
  roles: user.role_ids ?? [],
  ticked: {},
});

/** Only an owner makes somebody an owner. */
export const typesFor = (type: UserType, byOwner: boolean) =>
  USER_TYPES.filter((one) => one !== 'owner' || byOwner || type === 'owner');
export const rolesFor = (type: UserType, roles: readonly Role[]) =>
  roles.filter((role) => role.active && (role.code !== 'owner' || type === 'owner'));

export const pinDigits = (text: string) => text.replace(/\D/g, '').slice(0, 6);

/** The text for the first thing that keeps the account from being saved. */
export function userFault(form: UserForm, isNew: boolean): TextKey | null {
  const [phone, email] = [form.phone.trim(), form.email.trim()];
  const { type, pin, password } = form;
  if (!form.name.trim()) return 'mobile.users_form.err_name';
  if (pin && !/^\d{4,6}$/.test(pin)) return 'mobile.users_form.err_pin';
  if (password && !email) return 'mobile.users_form.err_email_for_password';
  if (type === 'cashier') return pin || form.hasPin || phone || password ? null : 'mobile.users_form.err_cashier_pin';
  return phone || (email && (password || !isNew)) ? null : 'mobile.users_form.err_channel';
}

/** The roles as they will be. */
export const rolesOf = ({ roles, ticked }: UserForm) =>
  [...new Set([...roles, ...Object.keys(ticked)])].filter((id) => ticked[id] ?? roles.includes(id));

/**
 * Roles that the account has already stay, shown or not. But the owner's role goes with his type, and it goes again when
 * another type was chosen after it was ticked here, or somebody would have every right unseen.
 */
function rolesToSend(form: UserForm, was: UserType | undefined, all: readonly Role[]) {
  const wanted = rolesOf(form);
  const held = was === 'owner' ? [] : form.roles;
  const unseen = new Set(form.type === 'owner' ? [] : all.filter(({ code }) => code === 'owner').map(({ id }) => id));
  const sent = wanted.filter((id) => held.includes(id) || !unseen.has(id));
  const same = sent.length === form.roles.length && sent.every((id) => form.roles.includes(id));
  return same ? null : sent;
}

/** `was`: the type that the account has so far. */
export function userInput(form: UserForm, was: UserType | undefined, roles: readonly Role[]): UserInput {
  return {
    account: {
      role: form.type,
      name: form.name.trim(),
      phone: signInPhone(form.phone) || null,
      email: form.email.trim() || null,
      is_active: form.active,
      location_id: form.location,
    },
    secrets: { pin: form.pin || null, password: form.password || null },
    roles: rolesToSend(form, was, roles),
  };
}
