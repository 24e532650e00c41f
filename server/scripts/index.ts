import { Scripts } from '../call';
import { analysisScripts } from './analysis';
import { chatScripts } from './chat';
import { complaintScripts } from './complaints';
import { linkChatScripts } from './link-chat';
import { listScripts } from './lists';
import { offlineScripts } from './offline';
import { panelScripts } from './panels';
import { partyScripts } from './parties';
import { partySheetScripts } from './party-sheet';
import { reminderScripts } from './reminders';
import { reportScripts } from './reports';
import { sessionScripts } from './session';
import { taskReportScripts } from './task-reports';
import { taskScripts } from './tasks';

/** Scripts that need a login. */
export const scripts: Scripts = {
  ...sessionScripts,
  ...partyScripts,
  ...listScripts,
  ...panelScripts,
  ...complaintScripts,
  ...partySheetScripts,
  ...offlineScripts,
  ...taskScripts,
  ...taskReportScripts,
  ...chatScripts,
  ...reminderScripts,
  ...reportScripts,
  ...analysisScripts,
};

/** Scripts that a share link may call as well. They check themselves what its user may see. */
export const linkScripts: Scripts = linkChatScripts;
