import { PartySaveRequest } from '../../../session/offline/entries';
import { Parties, withTexts } from '../../../session/party-master';
import { changedRows } from '../../../session/party-row';
import { PartyRow } from '../../../session/rows';
import { AppStorage } from '../../../session/storage';

const keys: Record<string, string> = {
  ADD1: 'add1',
  ADD2: 'add2',
  ADD3: 'add3',
  ADD4: 'add4',
  AGENT: 'agent_name',
  ALLOWED_MTR: 'allowed_mtr',
  BGRP: 'bgrp',
  EMAIL: 'email',
  GSTIN: 'gstin',
  LATITUDE: 'latitude',
  LGRP: 'lgrp',
  LONGITUDE: 'longitude',
  MOBILE: 'mobile',
  NEWCODE: 'aadharno',
  PANPAYEE: 'panno',
  PARTY: 'party',
  PERSON: 'person',
  PGRP: 'pgrp',
  PHONE: 'phone',
  PINCODE: 'pincode',
  RANGEADD: 'district',
  REMARK: 'remark',
  STATE: 'state',
  TRDGROUP: 'trdgroup',
  TRDORD: 'trdord',
};

const unknownYet = `ALTNM BGTGRP CODEC COUNTRY CRLIMIT CSTNO DEPRINAME DISPTHRU DOB DOJ LSTNO MKTMGR PIN SAMT SBTYPE
STATECODE STATETIN STATION TERMS TPT TRNDT VRNDT`.split(/\s+/);

/** A party that waits for upload as a row of the party master, with the values that the server gives to new parties. */
const rowOfQueued = (party: PartySaveRequest): PartyRow => ({
  ...Object.fromEntries(unknownYet.map(column => [column, null])),
  ...Object.fromEntries(Object.entries(keys).map(([column, key]) => [column, party[key]])),
  ACTCHK: 'ACTIVE',
  CODE: '',
  PAYMENT_TERMS: '0',
  RATELISTNO: '0',
  TERRITORY: 'Wholesaler',
});

/** The party master with what waits for upload: new parties, and changes to new and existing ones. */
export async function withWaiting(master: Parties, storage: AppStorage): Promise<Parties> {
  const waiting = (queue: 'partyFormData' | 'partyMODData') => storage.get<PartySaveRequest[]>(queue);
  const [made, changes] = await Promise.all([waiting('partyFormData'), waiting('partyMODData')]);
  const queued = withTexts((made ?? []).map(rowOfQueued));
  const rows = [...master.rows, ...queued.rows];
  const texts = [...master.texts, ...queued.texts];
  for (const [place, row] of changedRows(rows, changes ?? [])) {
    rows[place] = row;
    [texts[place]] = withTexts([row]).texts;
  }
  return { rows, texts };
}
