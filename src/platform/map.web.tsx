export const mapsAvailable = true;
export const PlaceMap = () => null;
