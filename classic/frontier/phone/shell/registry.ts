/**
 * The features' panels. Creation order lets a panel use those made before it; registry order decides which one takes a
 * tap, and whose heading or body wins for an id that two of them name.
 */
import { drawBase } from '../../art/town/renderer.ts';
import { trailPhone, type TrailPanel } from '../../battles/trail/panel.ts';
import { dronePhone } from '../../progression/drone/panel.ts';
import { expeditionPhone } from '../../battles/expedition/panel.ts';
import { garrisonPhone, type GarrisonPanel } from '../../battles/garrison/panel.ts';
import { SIEGE_SKILLS } from '../../battles/siege/tables.ts';
import { enlistPhone, type EnlistPanel } from '../alliance/enlist.ts';
import { HEROES, TILES } from '../../ground/vocabulary.ts';
import { leaguePhone, type LeaguePanel } from '../../events/league/panel.ts';
import { breachPhone } from '../../events/breach/panel.ts';
import { laurelsPhone, type LaurelsPanel } from '../../events/laurels/panel.ts';
import { freightPhone, type FreightPanel } from '../../events/freight/panel.ts';
import { spirePhone, type SpirePanel } from '../../events/spire/panel.ts';
import { duelPhone } from '../../missions/duel/panel.ts';
import { digPhone, type DigPanel } from '../../missions/dig/panel.ts';
import { makeMissions, type MissionsPanel } from '../../missions/journal/panel.ts';
import { journeysPhone, type JourneysPanel } from '../../missions/journeys/panel.ts';
import { observatoryPhone, type ObservatoryPanel } from '../../progression/astrolabe/panel.ts';
import { plannerPhone, type PlannerPanel } from '../../progression/planner/panel.ts';
import { makeProgression, type ProgressionPanel } from '../development/panel.ts';
import { formationsPhone } from '../../progression/formations/panel.ts';
import { plazaPhone, type PlazaPanel } from '../../progression/plaza/panel.ts';
import { outskirtsPhone, type OutskirtsPanel } from '../../progression/outskirts/panel.ts';
import { prestigePhone, type PrestigePanel } from '../../progression/prestige/panel.ts';
import { musterPhone, type MusterPanel } from '../../progression/muster/panel.ts';
import { researchPhone } from '../../progression/research/panel.ts';
import { makeResidents, type ResidentsPanel } from '../../progression/residents/panel.ts';
import { makeSorties, type SortiePanel } from '../../progression/sorties/panel.ts';
import { urbanPhone, type UrbanPanel } from '../../progression/urban/panel.ts';
import { veteransPhone } from '../../progression/veterans/panel.ts';
import { factoryPhone, type FactoryPanel } from '../../progression/factory/panel.ts';
import { makeTarrowen, type TarrowenPanel } from '../../territory/hub/panel.ts';
import { provincePhone, type ProvincePanel } from '../../territory/provinces/panel.ts';
import { calendarPhone } from '../calendar/panel.ts';
import type { PanelContext, PanelExtension } from '../kit/context.ts';
import { guidePhone, type GuidePanel } from '../guide/panel.ts';
import type { Shell } from '../kit/state.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import type { RallyView } from '../../battles/rally/rules.ts';
import { own } from '../kit/display.ts';

/** Every panel by name, in registry order. */
export interface Panels {
  /**
   * The order at run time comes from the object built in registerPanels, not from here, so a panel
   * moved in one place must be moved in the other.
   */
  enlist: EnlistPanel;
  sorties: SortiePanel;
  muster: MusterPanel;
  laurels: LaurelsPanel;
  urban: UrbanPanel;
  trail: TrailPanel;
  dig: DigPanel;
  observatory: ObservatoryPanel;
  factory: FactoryPanel;
  planner: PlannerPanel;
  provinces: ProvincePanel;
  prestige: PrestigePanel;
  spire: SpirePanel;
  garrison: GarrisonPanel;
  plaza: PlazaPanel;
  league: LeaguePanel;
  freight: FreightPanel;
  /**
   * Typed as a bare extension: other code reaches such a panel through the common interface alone.
   */
  calendar: PanelExtension;
  veterans: PanelExtension;
  journeys: JourneysPanel;
  outskirts: OutskirtsPanel;
  guide: GuidePanel;
  missions: MissionsPanel;
  progression: ProgressionPanel;
  tarrowen: TarrowenPanel;
  residents: ResidentsPanel;
  research: PanelExtension;
  breach: PanelExtension;
  drone: PanelExtension;
  duel: PanelExtension;
  expeditions: PanelExtension;
}

/** The site of the astrolabe, outside the walls, and the zoom that shows it. */
const ASTROLABE = { x: 30, y: 30 };
const ASTROLABE_ZOOM = 1.22;

/** Makes every panel once. The shell's own members must be complete; screens are read when a panel uses them. */
export function registerPanels(shell: Shell): void {
  // The object is taken now, its screens later: the functions below look a screen up when they are
  // called, so it may be added after the panels are made.
  const { screens } = shell;
  /** A context with more members. It inherits the shell, so that snapshot and drafts stay shared. */
  const derive = <Extra extends object>(extra: Extra): PanelContext & Extra =>
    Object.assign(Object.create(shell) as PanelContext, extra);
  // Read once, here, so it must already be on the shell.
  const { coords } = shell;
  const beginPlace = (id: string, target?: Plot): void => screens.placement.beginPlace(id, target);

  // Made first and put on the shell at once, so that a panel which reads it while being made finds
  // it. Contexts derived from the shell inherit it too.
  const sorties = makeSorties(shell);
  // Others size their sorties through the context.
  Object.assign(shell, { sortie: sorties });

  // These take the shell itself. In a derived context, a plain member that a panel assigns would
  // stay on that context; what is to be shared must change inside a shared object such as the
  // state.
  const missions = makeMissions(shell);
  const progression = makeProgression(shell);
  const tarrowen = makeTarrowen(shell);
  const residents = makeResidents(shell);
  const squadEditor = formationsPhone(
    derive({
      occupied: shell.occupied,
      deployed: shell.deployed,
      // A function, so that the number follows each snapshot. A size of 0, or none at all, counts
      // as 3.
      slots: () => shell.m.formationSize || 3,
      synergy: (heroes: string[], teach?: boolean) => screens.squads.synergy(heroes, teach),
      listen: shell.listen,
      // Reads the lineup at each call, so one replaced in the state is picked up.
      draft: () => shell.state.lineup,
    }),
  );
  const guide = guidePhone(
    derive({
      embedded: shell.embedded,
      launch: shell.launch,
      headings: shell.headings,
      operations: shell.operations,
      teams: shell.teams,
      counts: shell.counts,
      badgeCount: shell.countBadge,
      // True while a rally in the current snapshot has the commander's home as its tile.
      underAttack: () => shell.v.rallies.some((rally) => rally.tile === shell.m.home),
    }),
  );
  const outskirts = outskirtsPhone(shell);
  const journeys = journeysPhone(
    shell,
    HEROES,
    () => shell.state.hero,
    (hero) => {
      // The hero chosen here goes into the same state that the reading function above looks at.
      shell.open('jrStory');
      shell.state.hero = hero;
    },
  );
  // Comes before the laurels, which take the whole panel, and the spire, which takes its
  // watchTower at the moment it is made.
  const league = leaguePhone(shell, HEROES);
  const laurels = laurelsPhone(shell, league);
  const freight = freightPhone(
    derive({
      coords,
      // The tab changes first, then the map is centred, the same two steps as for a target in
      // popup.ts.
      map(sector: number) {
        shell.goto('world');
        shell.centerMap(sector);
      },
    }),
  );
  const plaza = plazaPhone(derive({ beginPlace }));
  const garrison = garrisonPhone(shell, HEROES, SIEGE_SKILLS);
  const spire = spirePhone(shell, HEROES, league.watchTower);
  const prestige = prestigePhone(shell);
  const provinces = provincePhone(
    derive({
      coords,
      // Asked anew for each sector, so the answer follows the world screen and not the moment of
      // registration.
      busyTile: (sector: number) => screens.world.contested(sector),
      tileName: (kind: string) => shell.label(own(TILES, kind)),
    }),
  );
  const planner = plannerPhone(shell);
  const trail = trailPhone(shell);
  const muster = musterPhone(shell);
  // The placing function is the one the plaza gets as beginPlace, here under another name.
  const urban = urbanPhone(derive({ place: beginPlace, draw: drawBase }));
  const dig = digPhone(shell);
  const factory = factoryPhone(shell);
  const observatory = observatoryPhone(
    derive({ locateWonder: () => shell.showSite(ASTROLABE, 'astrolabe', ASTROLABE_ZOOM) }),
  );
  const enlist = enlistPhone(
    derive({
      coords,
      supportOrder: (ally: PublicCommander, rally?: RallyView | null, compact?: boolean) =>
        screens.rallies.supportOrder(ally, rally, compact),
    }),
  );

  // Kept outside the panels, so it is not among the extensions and takes no part when a dialog's
  // body is looked up there.
  shell.squadEditor = squadEditor;
  // Object.values keeps the order in which these names are written, so sorting them would change
  // which panel comes first. The panels made in place here come too late to be handed to those
  // made above.
  shell.panels = {
    enlist,
    sorties,
    muster,
    laurels,
    urban,
    trail,
    dig,
    observatory,
    factory,
    planner,
    provinces,
    prestige,
    spire,
    garrison,
    plaza,
    league,
    freight,
    calendar: calendarPhone(derive({ coords })),
    veterans: veteransPhone(shell),
    journeys,
    outskirts,
    guide,
    missions,
    progression,
    tarrowen,
    residents,
    research: researchPhone(shell),
    breach: breachPhone(shell),
    drone: dronePhone(shell),
    duel: duelPhone(shell),
    expeditions: expeditionPhone(shell),
  };
  // The list holds the panels as they are now; one replaced later in the object would not appear
  // in it. The popup merges their dialogs in this order, so the last one wins: a dialog named by
  // both the plaza and the guide would show the guide's body.
  shell.extensions = Object.values(shell.panels);
}
