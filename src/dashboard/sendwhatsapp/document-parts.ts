/** Splits a document's address for the server's script: the first two folders, the third one, and the file. */
export function documentParts(address: string): Record<'uploadpath' | 'uploadpdf' | 'filenm', string> {
  const { origin, pathname } = new URL(address, document.baseURI);
  const [first = '', second = '', third = '', file = ''] = pathname.slice(1).split('/').map(decodeURIComponent);
  return { uploadpath: `${origin}/${first}/${second}/`, uploadpdf: `${third}/`, filenm: file };
}
