import { ApiError } from '@/core/api';

export const currencyCode = (text: string) => text.toUpperCase().slice(0, 3);
export const refusedWith = (e: unknown, code: string) => e instanceof ApiError && e.code === code;
