import { clearTranslations, loadTranslations } from '@angular/localize';
import { CALL, RECEIVE, type Call } from '#bridge/messages';
import { pack, unpack } from '#bridge/values';
import french from '../../../assets/i18n/fr.json';
import { hostObject } from './host-object.ts';
import { readTranslations } from './language/load-language.ts';

it('translates errors of the host', async () => {
  const page = globalThis as unknown as Record<string, (line: string) => void>;
  const error = { message: 'The disk is full. Nothing was changed.' };
  page[CALL] = (line) => page[RECEIVE]!(pack({ id: (unpack(line) as Call).id, error }).line);
  loadTranslations(readTranslations(french));
  await expect(hostObject('db').getAllProjects()).rejects.toThrow('Le disque est plein. Rien n’a été modifié.');
  clearTranslations();
  delete page[CALL];
});
