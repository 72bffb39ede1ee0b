/** A hero's own words: a title, an opening for the road and a closing for the end of the journey. */
interface HeroStory {
  /**
   * Title in French, the second field of a line. The screens pass the whole story to `label` to
   * get its title, so this name and `en` must match what `label` reads, as they do for the trials.
   */
  fr: string;
  en: string;
  /**
   * Opening in French. The banner of a new hero quotes it, and so does the hero's page, where it
   * stays in place after the journey has ended.
   */
  introFr: string;
  /**
   * Same opening in English. Both languages are handed over together and the choice is made when
   * the quote is drawn, so neither may be left empty. These are plain words, not markup: `quote`
   * escapes them.
   */
  introEn: string;
  /**
   * Closing in French, added under the opening only once the journey has reached its last chapter.
   * Until then the page does not show it.
   */
  endFr: string;
  endEn: string;
}

// One hero a line: id, then title, opening and closing, each in French and English.
const block = `
nova|L’étoile du rempart|Star of the rampart|On m’a dit de tenir jusqu’à l’aube. L’aube est venue, et personne ne m’a relevée.|They told me to hold until dawn. Dawn came, and nobody relieved me.|Je ne tiens plus la ligne, je l’avance.|I no longer hold the line. I move it.
bram|Le mur qui marche|The walking wall|Un mur ne va chercher personne. Alors j’ai pris la porte sur mon dos et je suis parti.|A wall never fetches anyone. So I took the gate on my back and went.|Tout le monde est rentré, même la porte.|Everyone came home, even the gate.
iris|La lampe du refuge|The shelter lamp|Trois pansements, neuf blessés. J’ai appris à compter autrement.|Three bandages, nine wounded. I learned another way to count.|Ce soir, la lampe veille et moi je dors.|Tonight the lamp keeps watch and I sleep.
volt|Courant d’urgence|Emergency power|Ne touche pas à ce câble ! Enfin, si. Attends que je compte jusqu’à deux.|Don’t touch that cable! Well, do. Wait until I count to two.|La ville ronronne. J’ai à peine roussi.|The city hums. I am barely singed.
nyx|La piste effacée|The erased trail|Quelqu’un efface mes traces. C’est poli. Je préfère savoir qui.|Someone wipes away my tracks. How polite. I would rather know who.|C’était moi, dix ans plus tôt.|It was me, ten years earlier.
atlas|Le col fermé|The closed pass|La montagne a dit non. J’ai de la patience et un très gros marteau.|The mountain said no. I have patience and a very large hammer.|Elle a fini par dire oui.|In the end it said yes.
rex|Bannières sans roi|Kingless banners|Sept bannières, sept chefs, un seul pont. Je marche devant, disputez-vous derrière.|Seven banners, seven chiefs, one bridge. I walk ahead; argue behind me.|Ils ont cousu les sept ensemble.|They sewed all seven together.
mei|Le compte des bols|Counting the bowls|Une armée, c’est mille bols vides à midi. Je commence par les bols.|An army is a thousand empty bowls at noon. I start with the bowls.|Il en reste toujours un pour toi.|There is always one left for you.
orion|Le sentier d’étoiles|The star path|Ma grand-mère lisait le ciel. Moi, je plante des piquets, au cas où il pleuve.|My grandmother read the sky. I drive stakes, in case it rains.|Suis les piquets, ils mènent chez moi.|Follow the stakes; they lead to my door.
sol|Les jeunes pousses|Young shoots|Chut. Sous cette cendre il y a du vert, et il a le sommeil léger.|Hush. There is green under this ash, and it sleeps lightly.|Regarde : la cendre fleurit.|Look: the ash is in bloom.
echo|La voix du tunnel|Voice of the tunnel|J’ai crié dans le tunnel. La réponse est arrivée avant ma question.|I shouted into the tunnel. The answer came before my question.|J’ai enfin trouvé la bonne question.|I have finally found the right question.
flint|La source perdue|The lost spring|La roche ne ment pas. Les cartes, si. Les marchands de cartes, toujours.|Rock never lies. Maps do. Map sellers always do.|Bois. C’est gratuit, et ça me coûte.|Drink. It is free, and that pains me.
jade|La dernière du rang|Last in the line|Je marche la dernière. De là, je vois tous ceux qui tombent.|I walk last. From there I see everyone who falls.|Retourne-toi : il ne manque personne.|Turn around: nobody is missing.
odin|La relève de Bram|Bram’s relief|Trente hivers de garde. Bram dit que je peux m’asseoir. Bram parle trop.|Thirty winters on watch. Bram says I may sit down. Bram talks too much.|Je me suis assis. Le banc est bon.|I sat down. It is a good bench.
sky|Le courrier du soir|The evening mail|Cent douze lettres, un nuage de retard. Signe ici, vite !|A hundred and twelve letters, one cloud behind schedule. Sign here, quick!|La dernière lettre était pour moi.|The last letter was for me.
axel|L’horloge en retard|The late clock|Elle perd quatre secondes par jour. Quatre ! Comment faites-vous pour dormir ?|It loses four seconds a day. Four! How do you people sleep?|À l’heure. Je m’accorde six secondes de pause.|On time. I allow myself a six-second break.
luna|Avant la marée|Before the tide|La mer rend tout, pourvu qu’on demande à l’heure. Elle m’a pris une sœur.|The sea returns everything, if you ask on time. It took my sister.|À marée basse, nous étions deux.|At low tide there were two of us.
titan|La cloche du village|The village bell|Trop grand pour la maison. Juste assez pour porter la cloche.|Too big for the house. Just big enough to carry the bell.|Elle sonne. Je baisse la tête et j’entre.|It rings. I duck my head and come in.
sylva|Le verger promis|The promised orchard|J’ai douze pépins en poche et un siècle devant moi. Creuse ici, petit.|I have twelve pips in my pocket and a century to spare. Dig here, little one.|Les premières pommes seront pour toi.|The first apples will be yours.
copper|Deux camps, un fil|Two camps, one wire|Allô ? Vingt ans qu’ils se détestent. Personne n’avait pensé à tirer une ligne.|Hello? Twenty years they hated each other. Nobody had thought to run a line.|Maintenant, c’est toujours occupé.|Now it is always busy.
neve|La traversée blanche|The white crossing|Mettez vos pas dans les miens. La glace me connaît ; vous, elle vous goûterait.|Step where I step. The ice knows me; you, it would taste.|Elle a porté cent noms sans en garder un.|It bore a hundred names and kept none.
prism|Les sept éclats|The seven shards|Je suis sept reflets d’une même vitre. Nova a gardé le huitième.|I am seven reflections of one window. Nova kept the eighth.|Réunis, mes éclats ne font qu’une lumière.|Brought together, my shards make one light.
cinder|Les fours éteints|The cold kilns|On me tend du pain cru et on me demande de rester calme. Du bois. Maintenant.|They hand me raw bread and ask me to stay calm. Wood. Now.|Ça sent le pain. Je retire ce que j’ai dit.|It smells of bread. I take it all back.
helios|Une heure de jour|One hour of day|Citoyens ! Je propose une heure de soleil en plus. La nuit s’y oppose ? Qu’elle entre.|Citizens! I move for one more hour of sun. The night objects? Show it in.|Motion adoptée. Le jour aussi.|Motion carried. So is the day.
mako|Retour au port|Back to port|Mon bateau a coulé, pas moi. Depuis, je navigue sur le sable, et ça tangue encore.|My ship sank, I did not. Since then I sail on sand, and it still rolls.|Terre ! La bonne, cette fois.|Land! The right one, this time.
patch|Le fil des familles|The family thread|Je recouds les manches, les tentes et les gens. Les gens bougent davantage.|I mend sleeves, tents and people. People wriggle more.|Dernier point. Plus personne ne s’effiloche.|Last stitch. Nobody is fraying any more.
spark|Mille lanternes|A thousand lanterns|Une lanterne, c’est triste. Deux, c’est un chemin. Trois, c’est la fête !|One lantern is sad. Two make a road. Three make a party!|J’ai arrêté de compter à mille et une.|I stopped counting at a thousand and one.
rook|La tour ouverte|The open tower|Règle un : une tour ne bouge pas. Règle deux : sa porte, si.|Rule one: a tower does not move. Rule two: its door does.|Règle trois : la porte reste ouverte.|Rule three: the door stays open.
saffron|La grande tablée|The long table|Mei compte les bols. Moi, les épices. Nous ne parlons plus du sel.|Mei counts the bowls. I count the spices. We no longer discuss the salt.|Même Mei s’est resservie.|Even Mei had seconds.
nimbus|Les hautes terrasses|The high terraces|L’orage me suit depuis l’enfance. J’ai cessé de m’excuser : j’arrose.|A storm has followed me since childhood. I stopped apologizing and started watering.|Le riz pousse. L’orage est fier de lui.|The rice grows. The storm is proud of itself.
`;

/**
 * Splits one line of the block at its vertical bars and returns the id with its story, ready to
 * become an entry of an object. "nova|L’étoile du rempart|Star of the rampart|…" gives the id
 * `nova`, then `fr` "L’étoile du rempart" and `en` "Star of the rampart". A bar or a line break
 * can therefore not be part of a text, as it would end the field or the line. The block is a
 * template string as well, so a backtick or a dollar sign with an opening brace would need
 * escaping.
 */
function story(line: string): [id: string, story: HeroStory] {
  // The fields are told apart by position alone, so two swapped texts go unnoticed and show up in
  // the wrong language or place. A short line is accepted too: its absent fields become empty
  // strings, while anything after a seventh field is dropped. Nothing is trimmed here. A space
  // before the first bar would become part of the id, and the hero would no longer be found under
  // their name.
  const [id = '', fr = '', en = '', introFr = '', introEn = '', endFr = '', endEn = ''] = line.split('|');
  // The pair has the shape that `Object.fromEntries` expects: key first, value second.
  return [id, { fr, en, introFr, introEn, endFr, endEn }];
}

/**
 * Built once, when the module loads. `trim` removes the line breaks at both ends of the block;
 * without it, the split would yield blank lines and a story under an empty id. A blank line
 * between two heroes would do the same. If an id stands on two lines, the later one replaces the
 * earlier. The order of the lines does not affect the screens, which list heroes in the order of
 * HEROES and look stories up by id. `Readonly` binds the type checker only; the object itself is
 * not frozen.
 */
export const stories: Readonly<Record<string, HeroStory>> = Object.fromEntries(block.trim().split('\n').map(story));
