export const keepSplash = () => {};
export const hideSplash = () => {};
