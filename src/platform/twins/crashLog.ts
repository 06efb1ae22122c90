import { phone } from './phone';

export const getLog = async () => phone.crashLog;
export const getLogPath = async () => (phone.crashLog ? '/data/crash.log' : '');
export const clearLog = async () => void (phone.crashLog = '');
