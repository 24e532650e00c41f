/**
 * The query of a link as it was sent. On its way it may be encoded once more, or written as in a page's text, and the full
 * stop, bracket or quote behind it becomes a part of it.
 */
export const asSent = (query: string): string =>
  query
    .replace(/%25(?=[\dA-F]{2})/gi, '%')
    .replaceAll('&amp;', '&')
    .replace(/([^\w=%+/-]|%(?!3D|2B|2F)[\dA-F]{2})+$/i, '');
