export const onUncaught = (_handler: (error: unknown, fatal?: boolean) => void) => true;
