import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { onlyTime } from '../../platform/dates';
import { filled } from '../../platform/form';
import { dialled } from '../../platform/phone';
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

/** The messenger blocks who writes to many people at once. */
const spacing = 120_000;
const page = 'sendwhatsapp';
const interrupted = 'This message was interrupted. Send it to go on.';
const pause = (milliseconds: number) => new Promise(done => setTimeout(done, milliseconds));

/** A party of the shown group. */
export interface Recipient {
  party: PartyRow;
  /** What the group writes to: several parties may have one number. */
  to: string;
  /** Ticked. */
  SNDCHK: boolean;
  /** When its number was written to. */
  TIMESLOT: string;
}

/** A number to write to, under the group in which it was ticked. */
interface Chosen {
  /** With the country's code, or the id of the party's own group. */
  to: string;
  party: PartyRow;
  group?: MessageGroup;
}
/** Some groups are written to by their id, the others by each party's phone. */
const byPhone = (group?: MessageGroup): boolean => group?.BHEAD !== 'Y';

/** Without a sign before the country's code, which some parties' numbers have already. */
const withCountry = (phone: unknown): string => dialled(phone).slice(1);

/** Shops may share a phone, written in different ways, and yet have a group each. */
const addressOf = ({ PHONE, MKTMGR }: PartyRow, group?: MessageGroup): string =>
  (!byPhone(group) && PHONE && MKTMGR) || withCountry(PHONE);

/**
 * One message for many parties, a number every two minutes. It goes on while its user works on other pages, until the
 * logout; whoever comes back finds it as it stands.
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
  /** Whom to write to, in the order of choosing, each number once. */
  fnlarr: Chosen[] = [];
  /** How many of them were written to. */
  private index = 0;
  /** Who has the message: taken out and ticked again, he doesn't get it twice. */
  private reached: string[] = [];
  /** True while numbers are written to. */
  sendbtn = false;
  shwtimeSlot = false;
  /** Its user, in the company for which he sends it. */
  private owner = '';
  /** The run that goes on. One of an earlier login may still wait for its next number. */
  private latest?: symbol;

  constructor() {
    // It needs no page of its own, but the app.
    askBeforeUnload(() => this.isRunning);
  }

  private get isRunning(): boolean {
    return this.sendbtn && this.owner === this.storage.owner;
  }

  /** A page that opens takes over a campaign that runs, or that failed while its user was elsewhere, or begins a new one. */
  open(): void {
    if (!this.sendbtn && this.isBegun && this.owner === this.storage.owner) return this.user.showtoast(interrupted);
    this.close();
    if (!this.isRunning) void this.goOn();
  }

  /** A page that ends takes with it what doesn't run. */
  close(): void {
    if (this.isRunning) return;
    this.sendbtn = false;
    // That of an earlier login must not go on with what is chosen next.
    this.latest = undefined;
    this.refresh();
  }

  /** A phone closes the app, and the campaign with it: whom it has reached must not be written to again. */
  private async goOn(): Promise<void> {
    const left = await this.leftForms.back(page, () => this.mayBeLeft !== true);
    if (!left) return;
    Object.assign(this, left.form);
    // Devices may still hold one without the addresses: nobody could be taken out of it.
    for (const row of this.rows) row.to ??= addressOf(row.party, this.group);
    this.shwtimeSlot = true;
    this.keep();
    this.user.showtoast(interrupted);
  }

  /** Between its first number and its last one, a campaign outlives the app. */
  private keep(): void {
    const { itemname, send_path, msg, group, rows, fnlarr, index, reached } = this;
    const kept = { itemname, send_path, msg, group, rows, fnlarr, index, reached };
    this.leftForms.keep(page, this.isBegun ? kept : undefined, true);
  }

  /** Some numbers were written to, and others not yet. */
  private get isBegun(): boolean {
    return this.index > 0 && this.index < this.fnlarr.length;
  }

  get showPhone(): boolean {
    return byPhone(this.group);
  }

  /** What would be lost with the page. A campaign that runs goes on without it. */
  get mayBeLeft(): MayBeLeft {
    return this.sendbtn || !(this.itemname || this.msg || this.fnlarr.length) || 'ask';
  }

  // Whom to write to

  showGroup(group: MessageGroup, parties: readonly PartyRow[]): void {
    this.group = group;
    this.shwtimeSlot = false;
    // Who is chosen stays so while another group is shown, and can be found here again.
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

  /** Chooses the rows from one number to another, both counted from 1. */
  selRange(from: string, to: string): void {
    this.rows.forEach((row, i) => {
      if (i + 1 >= Number(from) && i + 1 <= Number(to)) this.createArr(row, true);
    });
  }

  // WhatsApp

  /** A group that is chosen isn't to blame. */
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
      // Who was taken out and ticked again while his message was on its way has it.
      if (this.reached.includes(next.to)) continue;
      // Its answer may be lost with the app, and it must not be written to twice.
      this.keep();
      const sent = await this.sndWhtsapp(next);
      // After the last number there is no next one to go on with. It may have been taken out meanwhile.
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
