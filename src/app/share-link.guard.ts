import { inject, Injectable } from '@angular/core';
import { CanActivate, Router } from '@angular/router';

/** Turns a shared task link, which arrives at the login page, into the task's chat. */
@Injectable({ providedIn: 'root' })
export class ShareLinkGuard implements CanActivate {
  private readonly router = inject(Router);

  canActivate(): boolean {
    const chat = chatOfLink(document.location.href);
    if (!chat) return true;
    // In the link's place, or Back would lead to it and here again.
    void this.router.navigate(['/urlchat'], { queryParams: chat, replaceUrl: true });
    return false;
  }
}

/**
 * The task, the user, the company's database user, of which the link chat needs the part before the at sign, and the
 * mark that the service gave for them. Links of older messages have none. Of a link that lost its end the task alone is
 * left: whoever taps it has no login, so the chat tells him.
 */
export function chatOfLink(address: string): Record<string, string> | undefined {
  const [, query = ''] = address.split('?');
  // A plus sign belongs to the base64 text here, as links from older messages carry it unencoded.
  const keys = new URLSearchParams(query.split('#')[0].replaceAll('+', '%2B'));
  const [id1, id2, id3, id4] = ['id1', 'id2', 'id3', 'id4'].map(key => keys.get(key));
  if (!id1) return undefined;
  try {
    if (id2 && id3) return { id1, id2, id3: btoa(atob(id3).split('@')[0]), ...(id4 && { id4 }) };
  } catch {
    // It broke off within the company.
  }
  return { id1 };
}
