import { folded } from '../../platform/text';
import { StationRow } from '../../session/rows';
import { PartyForm } from '../../shared/party/party-record';
import { Refusal } from '../../shared/form/refuse';
import { refusalOfProject } from '../project-checks';
import { FormSettings, hasPersonField } from './form-settings';

interface Asked {
  app_type: string;
  settings: FormSettings;
  stations: StationRow[];
}

type Check = Refusal | false | undefined;

const isListed = (stations: StationRow[], column: keyof StationRow, text: unknown): boolean =>
  stations.some(row => row[column] != null && folded(row[column]) === folded(text));

/** The first reason why a new party can't be saved, in the order of the form's fields. Hidden fields aren't checked. */
export function refusalOfNew(form: PartyForm, { app_type, settings, stations }: Asked): Refusal | undefined {
  const free = !form.tag_attend;
  const { showaddress, showtype } = settings;
  const [asksPerson, asksPhone] = (['showperson', 'showphone'] as const).map(own => hasPersonField(settings, own));
  const checks: Check[] = [
    !String(form.name ?? '').trim() && ['name', 'Party Name is missing'],
    app_type === 'PROJECT' && refusalOfProject(form),
    asksPerson && settings.required_partyperson === 'Y' && !form.person && ['person', 'Contact Person is missing.'],
    asksPhone && settings.required_partyphno === 'Y' && !form.phone && ['phone', 'Contact Number is missing.'],
    asksPhone &&
      settings.validphone === 'Y' &&
      !/^[0-9]{10}$/.test(String(form.phone ?? '')) && ['phone', 'Please Enter Valid Phone number.'],
    showaddress === 'Y' && settings.required_partyadd1 === 'Y' && !form.add1 && ['add1', 'Address is missing.'],
    free && !form.state && ['state', 'State is missing.'],
    showtype === 'Y' && settings.required_type === 'Y' && !form.territory_s && ['territory_s', 'Type is missing.'],
    free && !form.station && ['station', 'Station is missing.'],
    app_type === 'MARKETING' && !form.smsgrp && ['smsgrp', 'Please Select SMS Group'],
    settings.showloanno === 'Y' &&
      settings.showcifid === 'Y' &&
      !form.loan_no &&
      !form.cif_id && ['loan_no', 'Please Select Loan No or Cifid'],
    !isListed(stations, 'STATION', form.station) && ['station', 'Please Select Station from list.'],
    !isListed(stations, 'STATE', form.state) && ['state', 'Please Select State from list.'],
  ];
  return checks.find(check => !!check) || undefined;
}

/** The same for changes to a stored party, which has fewer required fields. */
export function refusalOfChange(form: PartyForm, app_type: string): Refusal | undefined {
  if (app_type === 'MARKETING' && !form.smsgrp) return ['smsgrp', 'Please Select SMS Group'];
  if (!form.tag_attend && !form.state) return ['state', 'State is missing.'];
  if (!form.tag_attend && !form.station) return ['station', 'Station is missing.'];
  return undefined;
}
