import { clockAhead, NoAnswerError } from '@/core/api';
import { renewPass } from '@/core/outbox';
import { currentScope, currentSession } from '@/core/scope';
import { ToldError } from '@/core/sendOnce';
import { drainOutbox } from '@/core/sync';
import { timeLimit } from '@/core/timeLimit';
import { textOf } from '@/i18n/i18n';
import { randomUUID, sha256 } from '@/platform/device';
import { deleteItem, getItem, setItem } from '@/platform/secureStore';
import { isNetworkError } from './floorActions';
import type { FloorOperator } from './floorStore';
import { type OperatorLogin, operatorLogin } from './shopfloor';

// An operator who has signed in at this terminal once can do so again without a network, as long as his token holds.

type OperatorPass = {
  user_id: string;
  name: string;
  token: string;
  expires_at: string;
  salt: string;
  hash: string;
  /** The company whose server knows the token: no other one may get it. */
  scope: string | null;
};

const INDEX = 'tarquen_mfg_pass_index';
const passKey = (user: string) => `tarquen_mfg_pass_${user.replaceAll('-', '')}`;
const hashPin = (pin: string, salt: string) => sha256(`${salt}:${pin}`);

async function passIds(): Promise<string[]> {
  try {
    const ids = JSON.parse((await getItem(INDEX)) ?? '[]');
    return Array.isArray(ids) ? ids : [];
  } catch {
    return [];
  }
}

/** Never fails: without a pass he only needs the network the next time. */
async function savePass(
  { user_id, name, operator_token, expires_at }: OperatorLogin,
  pin: string,
  scope: string | null,
) {
  try {
    const salt = randomUUID();
    const hash = await hashPin(pin, salt);
    const pass: OperatorPass = { user_id, name, token: operator_token, expires_at, salt, hash, scope };
    await setItem(passKey(user_id), JSON.stringify(pass));
    const others = (await passIds()).filter((id) => id !== user_id);
    await setItem(INDEX, JSON.stringify([...others, user_id]));
  } catch {
    // he is signed in all the same
  }
}

/** The passes that hold, the oldest first. What has run out or belongs to another company goes. */
async function loadPasses(): Promise<OperatorPass[]> {
  const now = Date.now() - clockAhead();
  const passes: OperatorPass[] = [];
  for (const id of await passIds()) {
    try {
      const pass: OperatorPass | null = JSON.parse((await getItem(passKey(id))) ?? 'null');
      if (pass && Date.parse(pass.expires_at) > now && pass.scope === currentScope()) passes.push(pass);
      else await deleteItem(passKey(id));
    } catch {
      // what can't be read opens nothing
    }
  }
  await setItem(INDEX, JSON.stringify(passes.map((pass) => pass.user_id))).catch(() => {});
  return passes;
}

async function offlinePass(pin: string): Promise<OperatorPass | null> {
  for (const pass of await loadPasses()) if ((await hashPin(pin, pass.salt)) === pass.hash) return pass;
  return null;
}

const ANSWER = 15_000;
/** The server has told what it thinks of the PIN, though the answer could not be dealt with to the end. */
const isJudged = (e: unknown) => !isNetworkError(e instanceof NoAnswerError ? e.cause : e);

/** Without an answer the phone lets in whom it knows. A PIN that the server has refused opens nothing. */
export async function signInOperator(pin: string, center: string | null): Promise<FloorOperator> {
  const [session, scope] = [currentSession(), currentScope()];
  const known = async () => {
    try {
      const login = await timeLimit(ANSWER, (signal) => operatorLogin(pin, center, signal));
      await savePass(login, pin, scope);
      if (currentSession() === session) {
        await renewPass(login.user_id, login.operator_token).catch(() => {}); // it then waits for the next time
        drainOutbox().catch(() => {});
      }
      return { ...login, token: login.operator_token };
    } catch (e) {
      if (isJudged(e)) throw e;
      return offlinePass(pin);
    }
  };
  const found = await known();
  if (!found) throw new ToldError(textOf('mobile.mfg2.floor3.pin_offline'));
  if (currentSession() !== session) throw new Error('another user has signed in');
  const { user_id, name, token, expires_at } = found;
  return { user_id, name, token, expires_at };
}
