import { ModalName } from '../../shared/picker/overlays.service';
import { UserService } from '../../session/user/user.service';

/** One button of the gallery: what an opener would set, and what it would then open. */
export interface Sample {
  name: string;
  set?: (user: UserService) => unknown;
  /** A modal by its name in `src/pages.ts`, with its opening properties. */
  modal?: ModalName;
  props?: object;
  /** A panel of the popover. */
  panel?: string;
  /** A page, with the state that comes along. */
  route?: string;
  state?: object;
}
