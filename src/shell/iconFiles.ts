import { fileUrl } from '../bridge/fileUrl';
import { resourceFs } from '../bridge/resourceFiles';
import { resourceLocations } from '../bridge/vaultSettings';
import { provideIconFiles } from '../shared/icons/iconCatalogue';

/** Tells the icons where their catalogues and the vault's own icon pictures lie. */
export function startIcons(): void {
  provideIconFiles({
    readText: (name) => resourceFs.readFileSync(`${resourceLocations().resourceDir}/${name}`, 'utf8'),
    imageUrl: (file) => fileUrl(`.orvu/icons/${file}`),
  });
}
