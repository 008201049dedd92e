export interface Position {
  latitude: number;
  longitude: number;
}

/**
 * Calls the listener with the device's position and with each later one, until the answered function is called. Ask for
 * the permission first. If the position can't be found out, nothing happens.
 */
export function watchPosition(listener: (position: Position) => void): () => void {
  if (!navigator.geolocation) return () => undefined;
  const id = navigator.geolocation.watchPosition(
    ({ coords: { latitude, longitude } }) => listener({ latitude, longitude }),
    () => undefined,
    { maximumAge: 10_000 },
  );
  return () => navigator.geolocation.clearWatch(id);
}
