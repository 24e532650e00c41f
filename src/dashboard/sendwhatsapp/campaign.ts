import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { onlyTime } from '../../platform/dates';
import { filled } from '../../platform/form';
import { international } from '../../platform/phone';
import { removeDuplicates } from '../../platform/rows';
import { askBeforeUnload } from '../../platform/windows';
import { PartyRow } from '../../session/rows';
import { MessageGroup } from '../../session/rows/dashboard';
import { confirmed } from '../../session/user/question';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { LeftForms } from '../../shared/form/left-forms.service';
import { refuse, Refusal } from '../../shared/form/refuse';
import { documentParts } from './document-parts';

/** The pause between two numbers, in milliseconds. WhatsApp blocks senders who write to many people at once. */
const spacing = 120_000;
const page = 'sendwhatsapp';
const interrupted = 'This message was interrupted. Send it to go on.';
const pause = (milliseconds: number) => new Promise(done => setTimeout(done, milliseconds));

/** A party in the list of the shown group. */
export interface Recipient {
  party: PartyRow;
  /** The number or WhatsApp group to which the message goes. Several parties may share a number. */
  to: string;
  /** Whether the party is ticked. */
  SNDCHK: boolean;
  /** The time at which the message was sent to this party; empty before that. */
  TIMESLOT: string;
}

/** An address to which the message goes, with the group in which it was ticked. */
interface Chosen {
  /** The phone number with its country code, or the id of the party's WhatsApp group. */
  to: string;
  party: PartyRow;
  group?: MessageGroup;
}
/** Whether the parties get the message on their phones. Otherwise, it goes to each party's WhatsApp group. */
const byPhone = (group?: MessageGroup): boolean => group?.BHEAD !== 'Y';

/** The number with its country code, but without the plus sign. Some are already stored with the code. */
const withCountry = (phone: unknown): string => international(phone).slice(1);

/** Where the message to a party goes. Shops may share a phone, and yet have a WhatsApp group each. */
const addressOf = ({ PHONE, MKTMGR }: PartyRow, group?: MessageGroup): string =>
  (!byPhone(group) && PHONE && MKTMGR) || withCountry(PHONE);

/**
 * Sends one message to many parties, a number every two minutes. This continues while the user works on other pages,
 * until they log out. When they come back, the page shows how far it has got.
 */
@Injectable({ providedIn: 'root' })
export class Campaign {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly leftForms = inject(LeftForms);

  itemname = '';
  send_path = '';
  msg = '';
  group?: MessageGroup;
  rows: Recipient[] = [];
  /** The addresses to which the message goes, in the order in which they were ticked, each one once. */
  fnlarr: Chosen[] = [];
  /** The place in `fnlarr` of the next address. */
  private index = 0;
  /** The addresses that have got the message. If one is unticked and ticked again, it doesn't get it twice. */
  private reached: string[] = [];
  /** True while messages are being sent. */
  sendbtn = false;
  shwtimeSlot = false;
  /** The user and company for which the campaign runs, as `AppStorage.owner` has them. */
  private owner = '';
  /** Identifies the current run. An earlier one may still wait for its next number, for example after a new login. */
  private latest?: symbol;

  constructor() {
    // The campaign runs on without its page, but not without the app, so the browser asks before a reload.
    askBeforeUnload(() => this.isRunning);
  }

  private get isRunning(): boolean {
    return this.sendbtn && this.owner === this.storage.owner;
  }

  /** Called when the page opens. Keeps a campaign that is running, or that failed while the user was elsewhere. */
  open(): void {
    if (!this.sendbtn && this.isBegun && this.owner === this.storage.owner) return this.user.showtoast(interrupted);
    this.close();
    if (!this.isRunning) void this.goOn();
  }

  /** Called when the page closes. Clears the campaign, unless it is running. */
  close(): void {
    if (this.isRunning) return;
    this.sendbtn = false;
    // Stops the run of an earlier login, which would otherwise continue with the next campaign's numbers.
    this.latest = undefined;
    this.refresh();
  }

  /** Restores a campaign that ended when the phone closed the app. Numbers that were reached get no second message. */
  private async goOn(): Promise<void> {
    const left = await this.leftForms.back(page, () => this.mayBeLeft !== true);
    if (!left) return;
    Object.assign(this, left.form);
    // Campaigns that were stored by earlier releases lack the addresses, without which no party could be unticked.
    for (const row of this.rows) row.to ??= addressOf(row.party, this.group);
    this.shwtimeSlot = true;
    this.keep();
    this.user.showtoast(interrupted);
  }

  /** Stores the campaign after its first number and until its last one, in case the phone closes the app. */
  private keep(): void {
    const { itemname, send_path, msg, group, rows, fnlarr, index, reached } = this;
    const kept = { itemname, send_path, msg, group, rows, fnlarr, index, reached };
    this.leftForms.keep(page, this.isBegun ? kept : undefined, true);
  }

  /** Whether the message was sent to some of the numbers, but not yet to all. */
  private get isBegun(): boolean {
    return this.index > 0 && this.index < this.fnlarr.length;
  }

  get showPhone(): boolean {
    return byPhone(this.group);
  }

  /** Whether the page may be left without losing anything. A running campaign continues without it. */
  get mayBeLeft(): MayBeLeft {
    return this.sendbtn || !(this.itemname || this.msg || this.fnlarr.length) || 'ask';
  }

  // Whom to write to

  showGroup(group: MessageGroup, parties: readonly PartyRow[]): void {
    this.group = group;
    this.shwtimeSlot = false;
    // Ticked parties stay chosen while another group is shown, so their ticks are restored here.
    const chosen = new Set(this.fnlarr.map(({ to }) => to));
    this.rows = parties
      .filter(({ PGRP }) => PGRP === group.GRP)
      .map(party => ({ party, to: addressOf(party, group) }))
      .map(row => ({ ...row, SNDCHK: chosen.has(row.to), TIMESLOT: '' }));
  }

  createArr(row: Recipient, chosen: boolean): void {
    row.SNDCHK = chosen;
    const { party, to } = row;
    const held = this.fnlarr.findIndex(entry => entry.to === to);
    const isWanted = chosen && to && !this.reached.includes(to);
    if (isWanted && held < 0) this.fnlarr.push({ to, party, group: this.group });
    if (chosen || held < 0) return;
    for (const other of this.rows) if (other.to === to) other.SNDCHK = false;
    this.fnlarr.splice(held, 1);
    if (held < this.index) this.index--;
  }

  selAll(chosen: boolean): void {
    for (const row of this.rows) this.createArr(row, chosen);
  }

  /** Ticks the rows from one number to another, both counted from 1. */
  selRange(from: string, to: string): void {
    this.rows.forEach((row, i) => {
      if (i + 1 >= Number(from) && i + 1 <= Number(to)) this.createArr(row, true);
    });
  }

  // WhatsApp

  /** Marks the group's field only if no group is chosen; otherwise the user has to tick parties. */
  private get nobody(): Refusal {
    return [this.group ? '' : 'group', 'Select phone numbers'];
  }

  private refusal(): Refusal | undefined {
    if (!this.itemname) return ['item', 'Enter Item Name'];
    if (!this.send_path) return ['item', 'Image or Document Not Uploaded'];
    if (!this.group) return ['group', 'Enter Group'];
    return this.index < this.fnlarr.length ? undefined : this.nobody;
  }

  async sendOneByOne(): Promise<void> {
    if (this.sendbtn) return;
    const refusal = this.refusal();
    if (refusal) return refuse(this.user, refusal);
    this.sendbtn = true;
    this.owner = this.storage.owner;
    const started = (this.latest = Symbol());
    const message = `Do you wish to forward  what\`s app to selected ${this.fnlarr.length} phone numbers`;
    if (this.index > 0 || (await confirmed(this.user, { message }))) await this.run(started);
    if (this.latest === started) this.sendbtn = false;
  }

  private async run(started: symbol): Promise<void> {
    const isOver = (): boolean => this.latest !== started || this.storage.owner !== this.owner;
    const wasFirst = this.index === 0;
    while (this.index < this.fnlarr.length) {
      const refusal = this.refusal();
      if (refusal) return this.user.showtoast(refusal[1]);
      const next = this.fnlarr[this.index++];
      // This address was unticked and ticked again while its message was being sent, so it has already got it.
      if (this.reached.includes(next.to)) continue;
      // Stored before the request: if the phone closes the app now, this number must not get the message twice.
      this.keep();
      const sent = await this.sndWhtsapp(next);
      // After a failure, the next Send continues with the following number. There is none after the last one, so that
      // is sent again, unless it was unticked meanwhile.
      if (!sent && this.fnlarr.at(-1) === next) this.index--;
      if (isOver()) return;
      this.keep();
      if (!sent) return;
      this.shwtimeSlot ||= wasFirst;
      if (this.index < this.fnlarr.length) await pause(spacing);
      else if (this.index > 1) await pause(1000);
      if (isOver()) return;
    }
    this.user.showtoast('Whats app send successfully');
    this.refresh();
  }

  private async sndWhtsapp({ to, party: { PHONE, MKTMGR }, group }: Chosen): Promise<boolean> {
    const { msg, send_path: docpath, itemname } = this;
    const whatsapp_nos = withCountry(PHONE);
    const data = {
      msg,
      group: group?.GRP,
      remark: 'WHATSAPP MSG',
      docpath,
      itemname,
      logusr: this.user.varUsr,
      phone: whatsapp_nos,
      grpid: MKTMGR ?? '',
      chk: byPhone(group) ? 'PHONE' : 'GROUP',
    };
    const fields = { ...documentParts(docpath), whatsapp_nos, cus_phno: '', msg, data: JSON.stringify(data) };
    const answer = await firstValueFrom(this.user.callMktWhtsapp(fields)).catch(() => undefined);
    const sent = answer?.STATUS === 'SUCCESS';
    if (!sent) this.user.showtoast(answer?.MESSAGE ?? 'Unable to send whatsapp');
    const time = onlyTime(new Date());
    if (sent) this.reached.push(to);
    if (sent) for (const row of this.rows) if (addressOf(row.party, group) === to) row.TIMESLOT = time;
    return sent;
  }

  // SMS

  async sendSms(): Promise<void> {
    if (this.sendbtn) return;
    const phones = this.fnlarr.map(({ party }) => withCountry(party.PHONE)).filter(Boolean);
    const phone = removeDuplicates(phones).join();
    if (!phone) return refuse(this.user, this.nobody);
    if (!this.msg.trim()) return refuse(this.user, ['msg', 'Enter Message']);
    this.sendbtn = true;
    const message = 'Do you wish to forward SMS to selected phone numbers';
    if (await confirmed(this.user, { message })) await this.sndMsg(phone);
    this.sendbtn = false;
  }

  private async sndMsg(phone: string): Promise<void> {
    const text = filled({ data: JSON.stringify([{ phone, message: this.msg }]) });
    const answer = await firstValueFrom(this.user.send_sms(text)).catch(() => undefined);
    this.user.showtoast(answer?.MESSAGE ?? 'Please Try again later');
    if (answer?.STATUS === 'success') this.refresh();
  }

  private refresh(): void {
    this.leftForms.keep(page);
    this.itemname = this.send_path = this.msg = '';
    this.group = undefined;
    this.rows = [];
    this.fnlarr = [];
    this.reached = [];
    this.index = 0;
    this.shwtimeSlot = false;
  }
}
