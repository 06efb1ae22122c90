// The browser has no safe place of its own: it serves the demo company and development only.
export const getItem = async (key: string): Promise<string | null> => localStorage.getItem(key);
export const setItem = async (key: string, value: string) => localStorage.setItem(key, value);
export const deleteItem = async (key: string) => localStorage.removeItem(key);
