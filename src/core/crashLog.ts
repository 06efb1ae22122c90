import { clearLog, getLog, getLogPath } from '@/platform/crashLog';

// The log screen never fails: without the log, or when reading it fails, the log is empty.
export const getCrashLog = () => getLog().catch(() => '');
export const getCrashLogPath = () =>
  getLogPath().then(
    (path) => path ?? '',
    () => '',
  );
export const clearCrashLog = () => clearLog().catch(() => {});
