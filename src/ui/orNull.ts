/** A typed text without the blanks at its ends; null for nothing. */
export const orNull = (typed: string | null | undefined): string | null => typed?.trim() || null;
