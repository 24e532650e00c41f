import { Type } from '@angular/core';

/**
 * Every page of the app by its route, room by room, each fetched when it is first needed. Rooms open each
 * other's pages through this table alone; a control whose page isn't in it yet stays hidden.
 */
export const pages: Record<string, () => Promise<Type<unknown>>> = {
  // start/
  login: () => import('./start/login/login.module').then(m => m.LoginPageModule),
  'login/:id': () => import('./start/login/login.module').then(m => m.LoginPageModule),
  syncdata: () => import('./start/syncdata/syncdata.module').then(m => m.SyncdataPageModule),
  'app-opt': () => import('./start/app-opt/app-opt.module').then(m => m.AppOptPageModule),

  // shared/
  partylist: () => import('./shared/partylist/partylist.module').then(m => m.PartylistPageModule),
  stationlist: () => import('./shared/stationlist/stationlist.module').then(m => m.StationlistPageModule),
  vstconzoom: () => import('./shared/vstconzoom/vstconzoom.module').then(m => m.VstconzoomPageModule),
  lists: () => import('./shared/lists/lists.module').then(m => m.ListsPageModule),
  calendar: () => import('./shared/calendar/calendar.module').then(m => m.CalendarPageModule),

  // tasks/
  'task-in': () => import('./tasks/task-in/task-in.module').then(m => m.TaskInPageModule),
  'new-task-in': () => import('./tasks/new-task-in/new-task-in.module').then(m => m.NewTaskInPageModule),
  'addtask-modal': () => import('./tasks/addtask-modal/addtask-modal.module').then(m => m.AddtaskModalPageModule),
  unvsearch: () => import('./tasks/unvsearch/unvsearch.module').then(m => m.UnvsearchPageModule),

  // task-chat/
  chat: () => import('./task-chat/chat/chat.module').then(m => m.ChatPageModule),
  taskstatus: () => import('./task-chat/taskstatus/taskstatus.module').then(m => m.TaskstatusPageModule),
  urlchat: () => import('./task-chat/urlchat/urlchat.module').then(m => m.UrlchatPageModule),
  taskdash: () => import('./task-chat/taskdash/taskdash.module').then(m => m.TaskdashPageModule),
  'taskdash-det': () => import('./task-chat/taskdash-det/taskdash-det.module').then(m => m.TaskdashDetPageModule),

  // parties/

  // visits/
  home: () => import('./visits/capture/home/home.module').then(m => m.HomePageModule),
  'android-home': () => import('./visits/capture/android-home/android-home.module').then(m => m.AndroidHomePageModule),

  // dashboard/

  // complaints/

  // orders/

  // analysis/

  // expenses/

  // pos/
  kot: () => import('./pos/kot/kot.module').then(m => m.KotPageModule),
};

/** Pages and panels that other rooms open as modals and popovers. */
export const modals = {
  partylist: () => import('./shared/partylist/partylist.page').then(m => m.PartylistPage),
  stationlist: () => import('./shared/stationlist/stationlist.page').then(m => m.StationlistPage),
  vstconzoom: () => import('./shared/vstconzoom/vstconzoom.page').then(m => m.VstconzoomPage),
  lists: () => import('./shared/lists/lists.page').then(m => m.ListsPage),
  calendar: () => import('./shared/calendar/calendar.page').then(m => m.CalendarPage),
  'addtask-modal': () => import('./tasks/addtask-modal/addtask-modal.page').then(m => m.AddtaskModalPage),
  reminders: () => import('./shared/reminders/reminders.page').then(m => m.RemindersPage),
  reminderEdit: () => import('./shared/reminders/reminder-edit.page').then(m => m.ReminderEditPage),
  popover: () => import('./shared/popover/popover.component').then(m => m.PopoverComponent),

  // parties/

  // visits/

  // dashboard/

  // complaints/

  // orders/

  // analysis/

  // expenses/

  // pos/
} satisfies Record<string, () => Promise<Type<unknown>>>;

export const isBuilt = (route: string): boolean => route.replace(/^\//, '') in pages;
