import { UserService } from '../../session/user/user.service';

/** Whether the party list shows what is allocated to the user, complaints or a project's tasks, and not the parties. */
export const worksOnOwn = ({ app_type, complaint_allowed }: UserService): boolean =>
  ['COMPLAINT', 'PROJECT'].includes(app_type) && complaint_allowed !== 'Y';
