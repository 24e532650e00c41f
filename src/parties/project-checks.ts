import { PartyForm } from '../shared/party/party-record';
import { Refusal } from '../shared/form/refuse';

/** Without its short name and its type a project gets no milestones. */
export function refusalOfProject({ gstin, territory_s }: PartyForm): Refusal | undefined {
  if (!gstin) return ['gstin', 'Please Enter Project Name'];
  return territory_s ? undefined : ['territory_s', 'Please Enter Project Type'];
}
