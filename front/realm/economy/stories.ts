/** One contract for each day of a season: its name, its story and the relic that it leaves. */
const LINES = `
Le phare muet|Un phare ne répond plus. Suis les pistes jusqu’à sa lampe.|Lentille fêlée
La caravane de sel|Trois chariots manquent au relais du sud.|Cloche de caravane
Les cartes trempées|Une crue a emporté les cartes d’Ise. Retrouve les feuillets.|Feuillet bleu
Le puits qui chante|Une voix monte d’un puits à sec.|Seau d’argent
Les lanternes volées|Quelqu’un éteint la route chaque nuit.|Lanterne d’Ise
Le pont de cordes|Un village attend sa traversée depuis l’orage.|Nœud du passeur
La ruche de fer|Des machines bourdonnent sous la colline.|Engrenage doré
L’hiver en avance|Le col se ferme. Il reste des voyageurs de l’autre côté.|Boussole gelée
Le marché fantôme|Un marché apparaît à l’aube et disparaît à midi.|Pièce sans visage
La bibliothèque ensablée|Le vent a découvert un toit dans les dunes.|Clé de lecture
Le berger perdu|Son troupeau est rentré seul.|Sifflet de corne
Les pierres tièdes|Le vieux rempart garde une chaleur étrange.|Braise dormante
La rivière inversée|Le courant remonte vers la source depuis trois jours.|Galet double
Le dernier télégraphe|Un message incomplet arrive des terres hautes.|Ruban de cuivre
Le verger noir|Les pommes brillent la nuit. Les gardes veulent comprendre.|Pomme de verre
La borne effacée|Deux villages se disputent une frontière sans nom.|Borne miniature
Le moulin immobile|Le vent souffle, mais ses ailes ne tournent plus.|Aile de moulin
La garde oubliée|Une sentinelle tient son poste depuis vingt ans.|Insigne terni
Le convoi d’encre|Les scribes de la capitale n’ont plus rien pour écrire.|Flacon scellé
La porte sans mur|Une porte se dresse au milieu de la plaine.|Poignée de jade
Les échos du ravin|Le ravin répond avant que tu parles.|Coquille sonore
La barque de pierre|Elle flotte. Personne ne sait pourquoi.|Rame légère
Le jardin des vigies|Les plantes se tournent toutes vers la brèche.|Graine d’alerte
L’horloge du gué|Elle avance d’une heure à chaque passage.|Aiguille courbe
La mine close|On frappe de l’intérieur.|Lampe de mineur
Les oiseaux de papier|Ils portent des plans que personne n’a dessinés.|Oiseau plié
Le théâtre vide|Le rideau se lève chaque soir pour personne.|Masque souriant
La corde du col|Sans elle, le relais reste coupé.|Mousqueton bleu
Le miroir des dunes|Un lac apparaît là où les puits sont secs.|Éclat de mirage
La fanfare égarée|On l’entend au nord, on la voit au sud.|Cor de vallée
La tour penchée|Il faut la vider avant la prochaine pluie.|Fil à plomb
Le testament d’Orme|Un vieux guide lègue sa route à qui la parcourt.|Bâton d’Orme
Les trois feux|Trois feux signalent un danger, mais lequel ?|Pierre à feu
L’atelier des vents|Une inventrice demande une escorte pour son aile.|Girouette fine
Le col des statues|L’une d’elles a changé de place.|Main de marbre
La source partagée|Deux camps ennemis boivent au même endroit.|Coupe à deux anses
Le sentier rouge|La terre garde les pas de la dernière armée.|Semelle ferrée
La nuit sans lune|Guide les familles jusqu’au refuge.|Lune de poche
Le gardien endormi|Passe sans bruit, ou apprends son nom.|Plume silencieuse
Les plans de la digue|La digue tient encore. Ses plans ont disparu.|Compas d’ingénieur
La route d’Ise|La carte est presque complète. Il manque une journée de marche.|Carte d’Ise
Le dernier relais|La saison finit où elle a commencé.|Sceau de saison
`;

/**
 * The three parts of a line, in the order in which they are written there. `keepRelic` recognises
 * a relic by its text before ` × `, so two stories shouldn't share a relic name and none may
 * contain that sign with its spaces. A renamed relic counts as a new one beside those already kept
 * under the old name.
 */
export interface Story {
  name: string;
  story: string;
  relic: string;
}

/**
 * Built once when the module loads, in the order of the lines. `storyOf` picks by the day of the
 * season, counted from 0, so the first line belongs to the first day, and moving, adding or
 * removing a line shifts the stories after it to other days. The trim matters: without it, the
 * line breaks next to the backticks would give an empty story at each end and push the real ones
 * back by one day.
 */
export const STORIES: readonly Story[] = LINES.trim()
  .split('\n')
  .map((line) => {
    // The cast checks nothing: a line with fewer than two bars would leave `story` or `relic`
    // undefined despite its type, and anything after a third bar would be dropped. So each line
    // needs exactly two bars, and no text may contain one.
    const [name, story, relic] = line.split('|') as [string, string, string];
    return { name, story, relic };
  });
