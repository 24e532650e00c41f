import { Type } from '@angular/core';

/**
 * Every page of the app by its route, grouped by feature. A page is downloaded when it is first needed. Features open
 * each other's pages only through this table.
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
  newparty: () => import('./parties/newparty/newparty.module').then(m => m.NewpartyPageModule),
  'new-party-offline': () =>
    import('./parties/new-party-offline/new-party-offline.module').then(m => m.NewPartyOfflinePageModule),
  followup: () => import('./parties/followup/followup.module').then(m => m.FollowupPageModule),
  'newfollow-check': () =>
    import('./parties/newfollow-check/newfollow-check.module').then(m => m.NewfollowCheckPageModule),
  editfollowup: () => import('./parties/editfollowup/editfollowup.module').then(m => m.EditfollowupPageModule),
  partymarking: () => import('./parties/partymarking/partymarking.module').then(m => m.PartymarkingPageModule),

  // visits/
  home: () => import('./visits/capture/home/home.module').then(m => m.HomePageModule),
  'android-home': () => import('./visits/capture/android-home/android-home.module').then(m => m.AndroidHomePageModule),
  checkin: () => import('./visits/checkin/checkin.module').then(m => m.CheckinPageModule),
  'checkin-offline': () =>
    import('./visits/checkin-offline/checkin-offline.module').then(m => m.CheckinOfflinePageModule),
  checkout: () => import('./visits/checkout/checkout.module').then(m => m.CheckoutPageModule),
  'checkout-offline': () =>
    import('./visits/checkout-offline/checkout-offline.module').then(m => m.CheckoutOfflinePageModule),
  leadstatus: () => import('./visits/leadstatus/leadstatus.module').then(m => m.LeadstatusPageModule),
  beatplan: () => import('./visits/beats/beatplan/beatplan.module').then(m => m.BeatplanPageModule),
  viewbeat: () => import('./visits/beats/viewbeat/viewbeat.module').then(m => m.ViewbeatPageModule),
  beatvisit: () => import('./visits/beats/beatvisit/beatvisit.module').then(m => m.BeatvisitPageModule),

  // dashboard/
  dashboard: () => import('./dashboard/dashboard/dashboard.module').then(m => m.DashboardPageModule),
  resetpwd: () => import('./dashboard/resetpwd/resetpwd.module').then(m => m.ResetpwdPageModule),
  addusr: () => import('./dashboard/addusr/addusr.module').then(m => m.AddusrPageModule),
  upldimg: () => import('./dashboard/upldimg/upldimg.module').then(m => m.UpldimgPageModule),
  helplead: () => import('./dashboard/helplead/helplead.module').then(m => m.HelpleadPageModule),
  usermarking: () => import('./dashboard/usermarking/usermarking.module').then(m => m.UsermarkingPageModule),
  sendwhatsapp: () => import('./dashboard/sendwhatsapp/sendwhatsapp.module').then(m => m.SendwhatsappPageModule),
  telegrammark: () => import('./dashboard/telegrammark/telegrammark.module').then(m => m.TelegrammarkPageModule),
  folder: () => import('./dashboard/folder/folder.module').then(m => m.FolderPageModule),
  bluetoothprint: () =>
    import('./dashboard/bluetoothprint/bluetoothprint.module').then(m => m.BluetoothprintPageModule),
  mytest: () => import('./dashboard/mytest/mytest.module').then(m => m.MytestPageModule),
  renamestate: () => import('./dashboard/renamestate/renamestate.module').then(m => m.RenamestatePageModule),

  // complaints/
  'complaint-in': () => import('./complaints/complaint-in/complaint-in.module').then(m => m.ComplaintInPageModule),
  'complaint-form': () =>
    import('./complaints/complaint-form/complaint-form.module').then(m => m.ComplaintFormPageModule),
  checkinproject: () =>
    import('./complaints/checkinproject/checkinproject.module').then(m => m.CheckinprojectPageModule),
  compliance: () => import('./complaints/compliance/compliance.module').then(m => m.CompliancePageModule),
  compliancedone: () =>
    import('./complaints/compliancedone/compliancedone.module').then(m => m.CompliancedonePageModule),
  productdash: () => import('./complaints/productdash/productdash.module').then(m => m.ProductdashPageModule),
  viewprojectstatus: () =>
    import('./complaints/viewprojectstatus/viewprojectstatus.module').then(m => m.ViewprojectstatusPageModule),
  projectdetail: () => import('./complaints/projectdetail/projectdetail.module').then(m => m.ProjectdetailPageModule),
  fdk: () => import('./complaints/feedback/feedback.module').then(m => m.FeedbackPageModule),
  'fdk/:id': () => import('./complaints/feedback/feedback.module').then(m => m.FeedbackPageModule),

  // orders/
  'saleord-fre': () => import('./orders/saleord-fre/saleord-fre.module').then(m => m.SaleordFrePageModule),
  'saleord-fre2': () => import('./orders/saleord-fre2/saleord-fre2.module').then(m => m.SaleordFre2PageModule),
  'saleord-ratej': () => import('./orders/saleord-ratej/saleord-ratej.module').then(m => m.SaleordRatejPageModule),
  'saleord-view': () => import('./orders/saleord-view/saleord-view.module').then(m => m.SaleordViewPageModule),
  viewsaleord: () => import('./orders/viewsaleord/viewsaleord.module').then(m => m.ViewsaleordPageModule),
  preorders: () => import('./orders/preorders/preorders.module').then(m => m.PreordersPageModule),
  vieworders: () => import('./orders/vieworders/vieworders.module').then(m => m.ViewordersPageModule),
  productmaster: () => import('./orders/productmaster/productmaster.module').then(m => m.ProductmasterPageModule),

  // analysis/
  vodash: () => import('./analysis/vodash/vodash.module').then(m => m.VodashPageModule),
  vodashdet: () => import('./analysis/vodashdet/vodashdet.module').then(m => m.VodashdetPageModule),
  performance: () => import('./analysis/performance/performance.module').then(m => m.PerformancePageModule),
  collection: () => import('./analysis/collection/collection.module').then(m => m.CollectionPageModule),
  vstconsole: () => import('./analysis/vstconsole/vstconsole.module').then(m => m.VstconsolePageModule),
  gmap: () => import('./analysis/gmap/gmap.module').then(m => m.GmapPageModule),
  'direction-geo': () => import('./analysis/direction-geo/direction-geo.module').then(m => m.DirectionGeoPageModule),
  attendance: () => import('./analysis/attendance/attendance.module').then(m => m.AttendancePageModule),
  'dayend-report': () => import('./analysis/dayend-report/dayend-report.module').then(m => m.DayendReportPageModule),
  userwiserprt: () => import('./analysis/userwiserprt/userwiserprt.module').then(m => m.UserwiserprtPageModule),

  // expenses/
  expenses: () => import('./expenses/expenses/expenses.module').then(m => m.ExpensesPageModule),
  expconsole: () => import('./expenses/expconsole/expconsole.module').then(m => m.ExpconsolePageModule),
  expdash: () => import('./expenses/expdash/expdash.module').then(m => m.ExpdashPageModule),
  expdashdet: () => import('./expenses/expdashdet/expdashdet.module').then(m => m.ExpdashdetPageModule),

  // pos/
  kot: () => import('./pos/kot/kot.module').then(m => m.KotPageModule),
};

/** Pages and panels that other features open as dialogs. */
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
  'newfollow-check': () => import('./parties/newfollow-check/newfollow-check.page').then(m => m.NewfollowCheckPage),
  editfollowup: () => import('./parties/editfollowup/editfollowup.page').then(m => m.EditfollowupPage),

  // visits/
  leadstatus: () => import('./visits/leadstatus/leadstatus.page').then(m => m.LeadstatusPage),

  // complaints/
  'complaint-form': () => import('./complaints/complaint-form/complaint-form.page').then(m => m.ComplaintFormPage),

  // orders/
  'saleord-ratej': () => import('./orders/saleord-ratej/saleord-ratej.page').then(m => m.SaleordRatejPage),

  // analysis/
  choices: () => import('./analysis/choices/choices.page').then(m => m.ChoicesPage),
} satisfies Record<string, () => Promise<Type<unknown>>>;
