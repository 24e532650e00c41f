export const noPhoto = 'assets/imgs/no-image.png';

/** One of a record's photos, numbered from 1. */
export interface PhotoSlot {
  CNT: number;
  IMG: string;
}

const loads = (address: string): Promise<boolean> =>
  new Promise(done => {
    const picture = new Image();
    picture.onload = () => done(true);
    picture.onerror = () => done(false);
    picture.src = address;
  });

/**
 * Finds a record's photos. Only the address of the first is known, which ends in "-1"; the others end in their numbers.
 * Which ones exist is found out by loading each. `fresh` is added to the addresses so that replaced photos don't come
 * from a cache.
 */
export function photoSlots(first: string | null | undefined, count: number, fresh = ''): Promise<PhotoSlot[]> {
  return Promise.all(
    Array.from({ length: count }, async (_, i) => {
      const IMG = first?.replace('-1', `-${i + 1}`);
      return { CNT: i + 1, IMG: IMG && (await loads(IMG + fresh)) ? IMG : noPhoto };
    }),
  );
}
