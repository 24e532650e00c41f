/** A request as the tests write it: what is no text goes out as JSON. */
export const requestBody = (fields: object): string =>
  `&${new URLSearchParams(
    Object.entries(fields).map(([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)]),
  )}`;
