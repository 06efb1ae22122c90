// There is no log in a browser; `localStorage.crashLog` stands in for one.
export const getLog = async () => localStorage.getItem('crashLog') ?? '';
export const getLogPath = async () => (localStorage.getItem('crashLog') ? '/data/crash.log' : '');
export const clearLog = async () => localStorage.removeItem('crashLog');
