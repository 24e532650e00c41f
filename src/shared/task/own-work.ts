import { UserService } from '../../session/user/user.service';

/** Whether the party list holds what is allocated to the user, and not the parties themselves. */
export const worksOnOwn = ({ app_type, complaint_allowed }: UserService): boolean =>
  ['COMPLAINT', 'PROJECT'].includes(app_type) && complaint_allowed !== 'Y';
