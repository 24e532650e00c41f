import { inject, Injectable } from '@angular/core';
import { CanActivate, Router } from '@angular/router';

/** Opens the chat of a task when a shared link to it arrives at the login page. */
@Injectable({ providedIn: 'root' })
export class ShareLinkGuard implements CanActivate {
  private readonly router = inject(Router);

  canActivate(): boolean {
    const chat = chatOfLink(document.location.href);
    if (!chat) return true;
    // Replace the link's history entry: otherwise Back would lead to it, and it would lead here again.
    void this.router.navigate(['/urlchat'], { queryParams: chat, replaceUrl: true });
    return false;
  }
}

/**
 * Reads the task (`id1`), the user (`id2`), the company's database user (`id3`) and the mark that the server gave for
 * them (`id4`) from a link. The chat needs `id3` only up to its at sign. Links of older messages have no `id4`. If the
 * link lost its end, only the task is left, and the chat tells the user what is wrong.
 */
export function chatOfLink(address: string): Record<string, string> | undefined {
  const [, query = ''] = address.split('?');
  // Keep plus signs, which belong to the base64 text: links of older messages contain them unencoded.
  const keys = new URLSearchParams(query.split('#')[0].replaceAll('+', '%2B'));
  const [id1, id2, id3, id4] = ['id1', 'id2', 'id3', 'id4'].map(key => keys.get(key));
  if (!id1) return undefined;
  try {
    if (id2 && id3) return { id1, id2, id3: btoa(atob(id3).split('@')[0]), ...(id4 && { id4 }) };
  } catch {
    // The link lost its end within `id3`.
  }
  return { id1 };
}
