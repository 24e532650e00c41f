import * as dates from '../../platform/dates';
import { addMarker } from '../../platform/map';
import { filter, removeDuplicates, sort_data } from '../../platform/rows';
import { UserMessaging } from './messaging';

interface DateRange {
  START_DATE: string;
  END_DATE: string;
}

/** The dates that date pickers allow, and helpers of `src/platform/`. Most pages import these helpers directly. */
export class UserUtilities extends UserMessaging {
  getFormatDt = dates.getFormatDt;
  formatDt = dates.formatDt;
  getDtTmNew = dates.getDtTmNew;
  getDtTmNew1 = dates.getDtTmNew1;
  getDtTm12 = dates.getDtTm12;
  s_dtformat_sim = dates.s_dtformat_sim;
  getFormatDt_s = dates.getFormatDt_s;
  getdtonly = dates.getdtonly;
  onlyMonth = dates.onlyMonth;
  onlyYear = dates.onlyYear;
  getday = dates.getday;
  gettmonlyAMPM = dates.gettmonlyAMPM;
  onlyTime = dates.onlyTime;
  onlyTimeH = dates.onlyTimeH;
  p_timeformat2 = dates.p_timeformat2;
  k_dt = dates.k_dt;
  getmonthnum = dates.getmonthnum;
  generateHours = dates.generateHours;
  dt_datetime = dates.inputDate;
  s_dtformat = dates.inputDate;
  getcurdate_IPT = dates.inputDate;
  sort_data = sort_data;
  filter = filter;
  removeDuplicates = removeDuplicates;
  addMarker = addMarker;

  /** Reads the first and last day that date pickers allow. */
  getdates(failed = (): void => undefined): void {
    if (this.live_offline !== 'LIVE') return void this.getdates_offline();
    this.p_service<DateRange | null>('getdata_dates.php').subscribe({
      next: range => this.allowDates(range),
      error: failed,
    });
  }

  async getdates_offline(): Promise<void> {
    this.allowDates(await this.storage.get<DateRange>('GETDATES'));
  }

  private allowDates(range: DateRange | null): void {
    const { START_DATE, END_DATE } = range ?? dates.defaultDateRange();
    this.startdate = START_DATE;
    this.enddate = END_DATE;
  }
}
