import { PartyForm } from '../shared/party/party-record';
import { Refusal } from '../shared/form/refuse';

/** Checks the short name and the type of a project, which gets no milestones without them. */
export function refusalOfProject({ gstin, territory_s }: PartyForm): Refusal | undefined {
  if (!gstin) return ['gstin', 'Please Enter Project Name'];
  return territory_s ? undefined : ['territory_s', 'Please Enter Project Type'];
}
