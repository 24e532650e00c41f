import { Scripts } from '../call';
import { analysisScripts } from './analysis';
import { chatScripts } from './chat';
import { complaintScripts } from './complaints';
import { dashboardScripts } from './dashboard';
import { expenseScripts } from './expenses';
import { followupScripts } from './followups';
import { linkChatScripts } from './link-chat';
import { listScripts } from './lists';
import { mapScripts } from './maps';
import { offlineScripts } from './offline';
import { orderScripts } from './orders';
import { panelScripts } from './panels';
import { partyScripts } from './parties';
import { partySheetScripts } from './party-sheet';
import { posScripts } from './pos';
import { projectScripts } from './projects';
import { reminderScripts } from './reminders';
import { reportScripts } from './reports';
import { sessionScripts } from './session';
import { taskReportScripts } from './task-reports';
import { taskScripts } from './tasks';
import { visitScripts } from './visits';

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
  ...orderScripts,
  ...expenseScripts,
  ...posScripts,
  ...visitScripts,
  ...dashboardScripts,
  ...followupScripts,
  ...projectScripts,
  ...mapScripts,
};

/** Scripts that the pages of share links may call, too. Each one checks itself what the link's user may see. */
export const linkScripts: Scripts = linkChatScripts;
