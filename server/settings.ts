/** The `settings.json` of this server. A deployment writes its own; what is not named here keeps its default. */
export const settings = (): Record<string, unknown> => ({});
