/**
 * Battle sounds out of one sample bank. Callers say what happened since their last call; the mixer makes of it a few
 * voices that stay clear however much goes off at once.
 */
import { type Clip, type ClipKind, clips, FRAME_RATE } from './clips.ts';

interface Sound {
  /** Higher ones play first, and push lower ones out. */
  priority: number;
  /** Least seconds between two starts. */
  spacing: number;
  gain: number;
  speed: number;
  /** Most voices at once. */
  voices: number;
}

/** Highest priority first. */
const sounds = {
  boss: { priority: 8, spacing: 0.48, gain: 1, speed: 0.93, voices: 2 },
  blast: { priority: 7, spacing: 0.14, gain: 0.83, speed: 1, voices: 4 },
  missile: { priority: 6, spacing: 0.19, gain: 0.65, speed: 1, voices: 3 },
  cannon: { priority: 5, spacing: 0.105, gain: 0.52, speed: 1, voices: 4 },
  machine: { priority: 4, spacing: 0.074, gain: 0.32, speed: 1.06, voices: 3 },
  enemy: { priority: 2, spacing: 0.19, gain: 0.22, speed: 0.78, voices: 2 },
  impact: { priority: 1, spacing: 0.095, gain: 0.27, speed: 1, voices: 3 },
} satisfies Record<string, Sound>;

type SoundKind = keyof typeof sounds;

const KINDS = Object.keys(sounds) as SoundKind[];

/** Something audible. */
export interface SoundEvent {
  type: string;
  kind?: string;
  /** In a field 1280 wide; 640 is straight ahead. */
  x?: number;
}

/** What drives the motor. */
interface SoundState {
  players?: { hp: number; moving: boolean; x: number }[];
}

interface Mixer {
  /** Answers how many voices it has started. Times are the context's. */
  update(state: SoundState | null, events: readonly SoundEvent[], playing: boolean, at?: number): number;
  setVolume(value: number, at?: number): void;
  stop(at?: number, letEffectsFinish?: boolean): void;
  voiceCount(): number;
}

/** One caller's sound. */
export interface AudioHandle {
  /** Only from a press; false when the browser refuses. */
  unlock(): Promise<boolean>;
  setVolume(value: number): void;
  update(state: SoundState, events: readonly SoundEvent[], playing: boolean): void;
  stop(letEffectsFinish?: boolean): void;
}

interface Voice {
  source: AudioBufferSourceNode;
  level: GainNode;
  position: StereoPannerNode;
}

interface Effect extends Voice {
  kind: SoundKind;
  /** Context time at which it ends. */
  end: number;
}

const CENTRE = 640;
const FIELD_REACH = 970;
const MOST_PAN = 0.65;

const MOST_EFFECTS = 14;
/** After a blast, sounds of this priority or less keep silent for a moment. */
const MINOR = 2;
const BLAST_SHADOW = 0.13;

const MOTOR_TAIL = 0.62;
const MOTOR_LEVEL = 0.065;
const MOTOR_PAN = 0.55;
const IDLE_SPEED = 0.77;

/** Seconds in which a released voice fades, and after which it stops. */
const FADE = 0.005;
const FADED = 0.038;

const BANK = 'quaddle/effects.wav';

const seconds = (frames: number): number => frames / FRAME_RATE;

const place = (x: number | undefined): number => (Number.isFinite(x) ? x! : CENTRE);

const pan = (x: number): number => Math.max(-MOST_PAN, Math.min(MOST_PAN, (place(x) - CENTRE) / FIELD_REACH));

/** The sound of an event; null for a silent one. */
function family({ type, kind }: SoundEvent): SoundKind | null {
  switch (type) {
    case 'shot':
      return kind === 'machine' || kind === 'missile' || kind === 'enemy' ? kind : 'cannon';
    case 'burst':
      return kind === 'boss' || kind === 'heavy' || kind === 'carrier' ? 'boss' : 'blast';
    case 'hit':
    case 'shield':
      return 'impact';
    default:
      return null;
  }
}

/** Everything goes through a compressor, a soft limiter and the master volume. */
function outputOf(context: AudioContext): { entry: AudioNode; master: GainNode } {
  const compressor = context.createDynamicsCompressor();
  compressor.threshold.value = -15;
  compressor.knee.value = 8;
  compressor.ratio.value = 4;
  compressor.attack.value = 0.005;
  compressor.release.value = 0.15;
  const limiter = context.createWaveShaper();
  limiter.curve = Float32Array.from({ length: 4097 }, (_, i) => 0.94 * Math.tanh(1.24 * (i / 2048 - 1)));
  const master = context.createGain();
  compressor.connect(limiter);
  limiter.connect(master);
  master.connect(context.destination);
  return { entry: compressor, master };
}

function release({ source, level }: Voice, at: number): void {
  level.gain.cancelScheduledValues(at);
  level.gain.setTargetAtTime(0, at, FADE);
  source.stop(at + FADED);
}

export function quaddleMixer(context: AudioContext, buffer: AudioBuffer, random: () => number = Math.random): Mixer {
  const { entry, master } = outputOf(context);
  /** Voices that play, oldest first. */
  let effects: Effect[] = [];
  let motor: Voice | null = null;
  let lastMove = 0;
  let volume = 1;
  /** Last start of each kind, and the clip that it chose. */
  const recent = new Map<SoundKind, number>();
  const previous = new Map<SoundKind, number>();

  function createVoice(x: number): Voice {
    const source = context.createBufferSource();
    const level = context.createGain();
    const position = context.createStereoPanner();
    source.buffer = buffer;
    position.pan.value = pan(x);
    source.connect(level);
    level.connect(position);
    position.connect(entry);
    source.addEventListener('ended', () => {
      for (const node of [source, level, position]) node.disconnect();
    });
    return { source, level, position };
  }

  function stop(at = context.currentTime, letEffectsFinish = false): void {
    if (motor) release(motor, at);
    motor = null;
    if (letEffectsFinish) return;
    for (const voice of effects) if (voice.end > at) release(voice, at);
    effects = [];
    recent.clear();
  }

  function startMotor(x: number, at: number): Voice {
    const [start, length] = clips.tracks[0]!;
    const voice = createVoice(x);
    voice.level.gain.value = 0;
    voice.source.loop = true;
    voice.source.loopStart = seconds(start);
    voice.source.loopEnd = seconds(start + length);
    voice.source.start(at, seconds(start));
    return voice;
  }

  function drive({ players = [] }: SoundState, at: number): void {
    const movers = players.filter(({ hp, moving }) => hp > 0 && moving);
    const moving = movers.length > 0;
    if (!moving && !motor) return;
    const x = moving ? movers.reduce((sum, mover) => sum + mover.x, 0) / movers.length : CENTRE;
    motor ??= startMotor(x, at);
    if (moving) lastMove = at;
    if (at - lastMove > MOTOR_TAIL) {
      release(motor, at);
      motor = null;
      return;
    }
    motor.level.gain.setTargetAtTime(moving ? MOTOR_LEVEL : 0, at, 0.095);
    motor.position.pan.setTargetAtTime(pan(x) * MOTOR_PAN, at, 0.17);
    motor.source.playbackRate.setTargetAtTime(moving ? 1 : IDLE_SPEED, at, 0.16);
  }

  const sinceStart = (kind: SoundKind, at: number): number => at - (recent.get(kind) ?? -10);

  /** Any clip of the kind but the one that played last. */
  function chooseClip(kind: SoundKind): Clip {
    const list = clips[kind === 'enemy' ? 'machine' : (kind satisfies ClipKind)];
    const last = previous.get(kind);
    let i = Math.floor(random() * (last === undefined ? list.length : list.length - 1));
    if (last !== undefined && i >= last) i++;
    previous.set(kind, i);
    return list[i]!;
  }

  /** Makes room for one more voice; false when all that play matter as much. */
  function makeRoom(priority: number, at: number): boolean {
    if (effects.length < MOST_EFFECTS) return true;
    const victim = effects.findIndex((voice) => sounds[voice.kind].priority < priority);
    if (victim < 0) return false;
    release(effects[victim]!, at);
    effects.splice(victim, 1);
    return true;
  }

  /** Starts one voice for all events of a kind, at their middle; false when it would only be noise. */
  function play(kind: SoundKind, x: number, at: number): boolean {
    const { priority, spacing, gain, speed, voices } = sounds[kind];
    if (sinceStart(kind, at) < spacing) return false;
    if (effects.filter((voice) => voice.kind === kind).length >= voices) return false;
    const shadowed = Math.min(sinceStart('blast', at), sinceStart('boss', at)) < BLAST_SHADOW;
    if ((priority <= MINOR && shadowed) || !makeRoom(priority, at)) return false;

    const [start, length] = chooseClip(kind);
    const voice = createVoice(x);
    const rate = speed * (0.945 + 0.11 * random());
    voice.source.playbackRate.value = rate;
    voice.level.gain.value = gain * (0.96 + 0.08 * random());
    voice.source.start(at, seconds(start), seconds(length));
    effects.push({ ...voice, kind, end: at + seconds(length) / rate });
    recent.set(kind, at);
    return true;
  }

  return {
    stop,
    voiceCount: () => effects.length + (motor ? 1 : 0),
    setVolume(value, at = context.currentTime) {
      volume = Number.isFinite(value) ? Math.max(0, Math.min(1, value)) : 0;
      master.gain.setTargetAtTime(volume ** 1.3, at, 0.008);
      if (!volume) stop(at);
    },
    update(state, events, playing, at = context.currentTime) {
      if (!playing || !state || !volume) {
        stop(at);
        return 0;
      }
      effects = effects.filter((voice) => voice.end > at);
      drive(state, at);

      const groups = new Map<SoundKind, { sum: number; count: number }>();
      for (const event of events) {
        const kind = family(event);
        if (!kind) continue;
        const group = groups.get(kind) ?? { sum: 0, count: 0 };
        group.sum += place(event.x);
        group.count += 1;
        groups.set(kind, group);
      }
      let started = 0;
      for (const kind of KINDS) {
        const group = groups.get(kind);
        if (group && play(kind, group.sum / group.count, at)) started += 1;
      }
      return started;
    },
  };
}

/** Sound for one caller. Nothing loads before the first press that asks for it. */
export function createAudio(): AudioHandle {
  let context: AudioContext | null = null;
  let mixer: Mixer | null = null;
  let pending: Promise<void> | null = null;
  let volume = 0.8;

  async function load(output: AudioContext): Promise<void> {
    const response = await fetch(BANK);
    if (!response.ok) throw new Error('Banque Quaddlemoor introuvable');
    const buffer = await output.decodeAudioData(await response.arrayBuffer());
    mixer = quaddleMixer(output, buffer);
    mixer.setVolume(volume);
  }

  return {
    async unlock() {
      try {
        context ??= new AudioContext();
        if (context.state !== 'running') await context.resume();
        if (!mixer) await (pending ??= load(context));
        return true;
      } catch (error) {
        pending = null;
        console.warn('Audio Quaddlemoor indisponible', error);
        return false;
      }
    },
    setVolume(value) {
      volume = value;
      mixer?.setVolume(value);
    },
    update: (state, events, playing) => void mixer?.update(state, events, playing),
    stop: (letEffectsFinish) => mixer?.stop(undefined, letEffectsFinish),
  };
}
