import { requireOptionalNativeModule } from 'expo';

type CrashLog = { getLog(): Promise<string>; getLogPath(): Promise<string>; clearLog(): Promise<void> };

const native = requireOptionalNativeModule<CrashLog>('CrashLog'); // a build may come without it

export const getLog = async () => (await native?.getLog()) ?? '';
export const getLogPath = async () => (await native?.getLogPath()) ?? '';
export const clearLog = async () => native?.clearLog();
