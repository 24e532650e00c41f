import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { leavesUnsaved } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';

/**
 * Asks before a page is left with what the user has entered there. What the form filled in by itself is no loss. Each page
 * provides its own, and calls it from its `mayBeLeft`.
 */
@Injectable()
export class UnsavedForm {
  private readonly user = inject(UserService);
  private readonly router = inject(Router);
  /** By the names of the fields. A form that waits behind the camera takes it along. */
  filled: object = {};

  /** The form begins with these values: they are empty, or those of a stored record. */
  begin(entry: object): void {
    this.filled = structuredClone(entry);
  }

  /** Writes what the form itself puts into some of its fields. */
  fill<Entry extends object>(entry: Entry, values: Partial<Entry>): void {
    Object.assign(entry, values);
    this.filled = { ...this.filled, ...values };
  }

  isEntered(entry: object): boolean {
    const filled = this.filled as Record<string, unknown>;
    return Object.entries(entry).some(
      ([name, value]) => value && JSON.stringify(value) !== JSON.stringify(filled[name]),
    );
  }

  /** `waysBack` names the pages that come back to the form, as the camera does: there it stays as it is. */
  mayBeLeft(entry: object, saving: boolean, ...waysBack: string[]): boolean | Promise<boolean> {
    const [, page] = /^\/([^/?#]*)/.exec(String(this.router.currentNavigation()?.extractedUrl)) ?? [];
    if (!this.isEntered(entry) || ['home', 'android-home', ...waysBack].includes(page)) return true;
    return !saving && leavesUnsaved(this.user);
  }
}
