/**
 * Restores the query of a link that a messenger or mail program has changed: it may be encoded again, have `&amp;` for
 * `&`, or end in the full stop, bracket or quote that followed the link. Such an end can be cut off, because the last
 * value of a query is always a code, never a name.
 */
export const asSent = (query: string): string =>
  query
    .replace(/%(25)+(?=[\dA-F]{2})/gi, '%')
    .replaceAll('&amp;', '&')
    .replace(/([^a-z\d=%+/-]|%(?!3D|2B|2F)[\dA-F]{2})+$/i, '');
