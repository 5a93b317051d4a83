import { accountsPath, spacesPath } from '../../host/core/live/people';

const spacesFile = (role: string) =>
  JSON.stringify({ version: 1, spaces: [{ vault_id: 'team', prefix: 'shared', name: 'Team', role }] });

/**
 * The files by which Ines ("first", the owner) and Tomas ("second") share the folder `shared`; its room is "team". Write
 * them, then call `startPageAs('first')`.
 */
export const sharedFolderFiles: readonly (readonly [path: string, text: string])[] = [
  [
    accountsPath,
    JSON.stringify({
      first: { display_name: 'Ines', email: 'ines@hut.example' },
      second: { display_name: 'Tomas', email: 'tomas@hut.example' },
    }),
  ],
  [spacesPath('first'), spacesFile('owner')],
  [spacesPath('second'), spacesFile('editor')],
];
