import { UserService } from '../../session/user/user.service';

/** Whether the user's party list contains the work that is allocated to them, and not the parties themselves. */
export const worksOnOwn = ({ app_type, complaint_allowed }: UserService): boolean =>
  ['COMPLAINT', 'PROJECT'].includes(app_type) && complaint_allowed !== 'Y';
