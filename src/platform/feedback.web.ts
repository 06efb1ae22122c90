// A page may not sound or shake without being asked to.
export function beep() {}
export function tap() {}
