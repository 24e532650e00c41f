import { chatOfLink } from './share-link.guard';

const id3 = btoa('t161@velmora');

describe('chatOfLink', () => {
  it.each([
    ['an encoded link', `https://x.example/tesmar/?id1=TSK-RAVI-1&id2=AMIT&id3=${encodeURIComponent(id3)}`],
    ['an older link without encoding', `https://x.example/login?id1=TSK-RAVI-1&id2=AMIT&id3=${id3}`],
  ])('keeps the database user only up to its at sign in %s', (_, link) => {
    expect(chatOfLink(link)).toEqual({ id1: 'TSK-RAVI-1', id2: 'AMIT', id3: btoa('t161') });
  });

  it('keeps the mark (id4) of a link', () => {
    expect(chatOfLink(`https://x.example/?id1=1&id2=A&id3=${id3}&id4=ab12`)).toMatchObject({ id4: 'ab12' });
  });

  it('keeps a plus sign of the base64 text', () => {
    const odd = btoa('\u00fb\u00ef\u00be');
    expect(odd).toContain('+');
    expect(chatOfLink(`https://x.example/?id1=1&id2=A&id3=${odd}`)?.id3).toBe(odd);
  });

  it.each(['id1=1', 'id1=1&id2=A&id3=Zm9vY'])('keeps the task of a truncated link: %s', query =>
    expect(chatOfLink(`https://x.example/?${query}`)).toEqual({ id1: '1' }),
  );

  it.each(['https://x.example/login?id=205', 'https://x.example/#id3'])('opens the login page for %s', link =>
    expect(chatOfLink(link)).toBeUndefined(),
  );
});
