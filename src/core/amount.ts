/** Money or a quantity as a server sends it: a number, or a text that keeps every digit. */
export type Amount = string | number;
