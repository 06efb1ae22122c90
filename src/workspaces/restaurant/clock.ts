/** A typed time, "6:00", as HH:MM:SS; null for anything else. */
export function readClock(text: string): string | null {
  const [, hours, minutes] = /^(\d\d?):(\d\d)$/.exec(text.trim()) ?? [];
  if (!hours || Number(hours) > 23 || Number(minutes) > 59) return null;
  return `${hours.padStart(2, '0')}:${minutes}:00`;
}
