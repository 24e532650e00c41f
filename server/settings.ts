/** The `settings.json` of this server. A deployment writes its own; what is not named here keeps its default. */
export const settings = (): Record<string, unknown> => ({
  // Without a key for a map service the sketch's beelines stand for the ways that the demo's people travelled.
  map_sketch: true,
  // The password "demo123"
  map_password_sha256: 'ac6ac0367f64f8f0b356b0d482caf684be1fb8f85dff321b402aac27a7377d24',
});
