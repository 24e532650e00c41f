/**
 * The query of a link as it was sent. On its way it may be encoded anew, or written as in a page's text, and the full
 * stop, bracket or quote behind it becomes a part of it. What ends a query is always a code, never a name.
 */
export const asSent = (query: string): string =>
  query
    .replace(/%(25)+(?=[\dA-F]{2})/gi, '%')
    .replaceAll('&amp;', '&')
    .replace(/([^a-z\d=%+/-]|%(?!3D|2B|2F)[\dA-F]{2})+$/i, '');
