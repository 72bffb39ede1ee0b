/*
 * Builds the small pieces of the garrison feature that other screens can embed, all from the
 * private view in `phone.m`. The full dialogs sit behind a dynamic import, so importing this
 * module does not load them.
 */
import { icon } from '../../phone/kit/icons.ts';
import { heroName } from '../../phone/kit/heroes.ts';
import { launch } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { label, n, t } from '../../phone/kit/text.ts';
import { squadSize } from '../../phone/kit/armies.ts';
import { STANCES } from './tables.ts';

export const headings = () => ({
  gsHome: t('Défense du QG', 'HQ defense'),
  gsHeroes: t('Priorité des défenseurs', 'Defender priority'),
  gsStance: t('Posture de siège', 'Siege stance'),
});

export const screens = () => import('./screens.ts');

/**
 * An empty list joins to an empty string, which is falsy and gives way to the fallback text.
 */
export const names = (heroes: readonly string[]): string =>
  heroes.map(heroName).join(' · ') || t('Aucun héros disponible', 'No heroes available');

/** A wide link to the feature. */
export function link(phone: Phone): string {
  const { garrison } = phone.m;
  if (!garrison) return '';
  const note = `${label(STANCES[garrison.stance])} · ${garrison.active.length}/${squadSize(phone)}`;
  return launch('gsHome', 'tower', `${headings().gsHome} · ${n(garrison.power)}`, note);
}

/** Who would defend after the army has left; may be empty. */
export function forecast({ m }: Phone, army: number): string {
  const after = m.garrison?.after[army];
  // The joined lists also compare order, so a mere swap shows the note; an empty `after` passes
  // too, since an empty array is truthy.
  if (!after || m.armies[army]?.blocked || after.join() === m.garrison.active.join()) return '';
  return `<p class="vr-note gs-after">${icon('base')} ${t('Héros au QG après ce départ', 'HQ heroes after departure')}<br><b>${names(after)}</b></p>`;
}
