/** Encodes the fields of a request for tests. Values other than texts are sent as JSON. */
export const requestBody = (fields: object): string =>
  `&${new URLSearchParams(
    Object.entries(fields).map(([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)]),
  )}`;
