import { ModalName } from '../../shared/picker/overlays.service';
import { UserService } from '../../session/user/user.service';

/** A button of the gallery: the fields that a real opener would set, and what it opens. */
export interface Sample {
  name: string;
  set?: (user: UserService) => unknown;
  /** A modal by its name in `src/pages.ts`, with its opening properties. */
  modal?: ModalName;
  props?: object;
  /** A panel of the popover. */
  panel?: string;
  /** The route of a page, with its navigation state. */
  route?: string;
  state?: object;
}
