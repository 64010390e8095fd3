// What the phone does to the game, and what the game wants of the phone. page.js and sound.js use what is at the top level here.
document.documentElement.lang = navigator.language.startsWith('pl') ? 'pl' : 'en';
const canvas = document.getElementById('canvas');
const graphics = canvas.getContext('webgl2', {alpha: false, antialias: false, depth: false});   // the game gets the same; null: there is none
function EnableExtensions() { for (const more of ['EXT_color_buffer_float', 'EXT_color_buffer_half_float', 'KHR_parallel_shader_compile']) graphics?.getExtension(more); }
EnableExtensions();
// Once graphics are lost, Safari returns null here, and the game's graphics library would fail on it.
for (const create of graphics ? ['createProgram', 'createShader'] : []) {
    const make = graphics[create].bind(graphics), spare = make(graphics.VERTEX_SHADER);
    graphics[create] = kind => make(kind) ?? spare;
}

// ---- one page at a time ----
// Two would overwrite each other's progress. So the newest plays, and the one before saves, stops, and never saves again.
// (Locks would do it, too, but need https.)
const Player = 'bitsprint/player', Next = 'bitsprint/next', me = Math.random().toFixed(9), Saved = '.', Unsaved = '?';
const Kept = name => { try { return localStorage.getItem(name); } catch { return null; } };
const Keep = (name, text) => { try { localStorage.setItem(name, text); } catch {} };   // forbidden, or full
let isAlone = false;                                      // nothing can be saved, so there is nothing to overwrite
// The newest, or the one before until the newest has signed. A busy one may still sign after that, as it hears of the newest a moment later.
const IsMine = () => !isOver && (isAlone || Kept(Next) == me || (Kept(Player) ?? me).startsWith(me));
const Sign = state => Keep(Player, `${me} ${lastSave}${state}`);   // who plays, when it saved, and whether that was all

// To be awaited before the game reads what it saved.
async function TakeOver() {
    const moment = () => new Promise(next => setTimeout(next, 50));
    while (document.hidden) await moment();               // opened in the background, perhaps only on a guess
    Keep(Next, me);
    isAlone = Kept(Next) != me;
    if (isAlone) return;
    for (let i = 0; i < 20 && Kept(Player)?.endsWith(Unsaved); i++) await moment();   // one that was ended can't answer
    await TakeCopy();
    if (Kept(Next) != me) {                               // it was opened while this one waited
        End('elsewhere');
        await new Promise(() => {});
    }
    Sign(Unsaved);
}

function Leave() {
    PutAside(true);
    End('elsewhere');
}

// ---- a copy of what is saved ----
// Chromium writes localStorage to the disk only about once a minute, but a database at once. So each save also goes there. If the
// browser is killed, the copy is newer than what is left of localStorage, and the next start takes it from there.
let copies, lastSave = 0;                                 // lastSave: a time, but one that only grows, as clocks may be set back
let untimed;                                              // the last who played an older version, which writes no time: copies that name it are newer
const TimeOf = player => typeof player == 'string' ? parseInt(player.split(' ')[1]) : 0;   // NaN if it wrote none
const IsSaved = name => name.startsWith('bitsprint/') && ![Next, Player].includes(name);
const AnswerTo = asked => new Promise((take, fail) => { asked.onsuccess = () => take(asked.result); asked.onerror = fail; });

async function OpenCopies() {
    const asked = indexedDB.open('bitsprint');
    asked.onupgradeneeded = () => asked.result.createObjectStore('copies');
    copies = await AnswerTo(asked);
}

async function TakeCopy() {
    const reading = OpenCopies().then(() => AnswerTo(copies.transaction('copies').objectStore('copies').get('newest')));
    const copy = await Promise.race([reading.catch(() => {}), new Promise(next => setTimeout(next, 6000))]);   // the game also starts without it
    const here = TimeOf(Kept(Player)), there = TimeOf(copy?.[Player]) || 0, isUntimed = isNaN(here);
    untimed = isUntimed ? Kept(Player).slice(0, me.length) : copy?.untimed;
    if (there > here || isUntimed && copy?.untimed === untimed)
        for (const name of Object.keys(copy).filter(IsSaved)) Keep(name, copy[name]);   // signed afterwards, as half a copy isn't newer
    lastSave = Math.max(there, isUntimed ? Date.now() : here);   // or the copy would replace what the older version has saved
}

// After the frame, as it takes 1 or 2 ms on a weak phone.
let coming;
function CopySoon() { if (!coming) coming = setTimeout(() => Copy()); }
function Copy(isSecondTry) {
    clearTimeout(coming);
    coming = undefined;
    if (!IsMine()) return;
    lastSave = Math.max(lastSave + 1, Date.now());
    Sign((Kept(Player) ?? Unsaved).slice(-1));            // the state stays
    try {
        const texts = Object.entries(localStorage).filter(([name]) => IsSaved(name));
        const copying = copies.transaction('copies', 'readwrite', {durability: 'strict'});
        copying.objectStore('copies').put({...Object.fromEntries(texts), [Player]: `${me} ${lastSave}`, untimed}, 'newest');
        copying.commit();                                 // without waiting for this page, which may be about to end
    } catch {                                             // browsers may close the database, above all while the game is aside
        if (!isSecondTry) OpenCopies().then(() => Copy(true)).catch(() => {});
    }
}

// ---- the end ----
// The player has left the game, it broke down, or it goes on in another tab: a tap starts it again. Until then it saves nothing
// more, as what a broken game has in mind may be half done.
let isOver = false;
function End(why) {
    if (isOver) return;
    if (coming) Copy();
    isOver = true;
    sound?.suspend();
    for (const worker of [forProgram, forFiles]) worker.terminate();
    document.body.className = why;
}
for (const type of ['error', 'unhandledrejection']) addEventListener(type, ({error, reason: fault = error}) => {
    if (fault instanceof WebAssembly.RuntimeError || fault instanceof WebAssembly.Exception) End('ended');   // others may come from a foreign script, such as an extension's
});
document.getElementById('cover').addEventListener('click', () => { if (/ended|elsewhere|refused/.test(document.body.className)) location.reload(); });

// ---- put aside: a call, the lock screen, another app ----
// The game saves at once: phones may end a hidden page at any time.
function PutAside(aside) {
    if (isOver) return;
    Module._PutAside(aside);
    if (!IsMine()) return;
    if (aside && coming) Copy();
    Sign(aside ? Saved : Unsaved);
    if (!aside) navigator.wakeLock?.request('screen').catch(() => {});   // the phone takes it back when the page is hidden
}

// ---- sound: see sound.js ----
// A call or the lock screen interrupts it. On iPhones it may then "run" while its clock stands still, above all if it was resumed
// before the call had ended: so only what is suspended is resumed.
let sound, speaker;
let clock;                                                // the last `sound.currentTime`, when it changed, and whether sound was restarted since
function WatchClock() { if (sound.currentTime != clock?.time) clock = {time: sound.currentTime, changed: performance.now()}; }
function Resume() { if (sound.state == 'suspended') sound.resume().catch(() => {}); }   // it fails during a call

// At each touch, as browsers allow it only then.
function StartSound() {
    if (!sound) return MakeSound();
    if (speaker.isSilent) return;
    Resume();
    WatchClock();
    const now = performance.now();
    if (now - clock.changed < 2000) return;               // some headphones take so long to start
    if (!clock.isRestarted) {
        clock = {...clock, changed: now, isRestarted: true};
        sound.suspend().then(Resume, () => {});
    } else {                                              // that didn't help
        sound.close().catch(() => {});
        MakeSound();
        Module?._RenewVoices?.();
    }
}
function MakeSound() {
    clock = undefined;
    if (navigator.audioSession) navigator.audioSession.type = 'ambient';   // the silent switch counts, and the player's own music goes on
    sound = new AudioContext({latencyHint: 'interactive'});
    speaker = new GainNode(sound);
    speaker.connect(new DynamicsCompressorNode(sound, {threshold: -2.2, knee: 0, ratio: 20, attack: 0.001, release: 0.15})).connect(sound.destination);
}

// ---- touches ----
// Only a touch may start sound, fill the screen, and make entries that the back key goes back to: otherwise it leaves the page.
function AfterTouch(e) {
    StartSound();
    const entries = history.state || 0;
    if (entries < 2 && e.type != 'keyup') history.pushState(entries + 1, '');   // one for each touch: browsers skip an entry that was made without one
    if (e.type != 'touchend' || document.fullscreenElement || !matchMedia('(display-mode: browser)').matches) return;
    if ('standalone' in navigator) return;                // an iPad, where a slide downwards leaves the full screen
    document.documentElement.requestFullscreen?.({navigationUI: 'hide'}).then(() => {
        if (upright.matches || innerWidth > innerHeight) return screen.orientation.lock('landscape');   // a tablet that is held upright stays so
    }).catch(() => {});
}
for (const type of ['touchend', 'mouseup', 'keyup']) addEventListener(type, AfterTouch);
addEventListener('contextmenu', e => e.preventDefault());
addEventListener('keydown', e => { if (e.ctrlKey || e.altKey || e.metaKey || /^F\d/.test(e.key)) e.stopImmediatePropagation(); }, true);   // the browser's own keys

// ---- the screen ----
// Held upright, a phone shows the game lying on its side, as index.html has it. The game doesn't notice.
const upright = matchMedia(document.getElementById('turned').media);
// Started from its icon on an iPhone, the game fills the screen. But held upright, some measure the page without the strip at the notch.
if (navigator.standalone && /iPhone/.test(navigator.userAgent)) document.documentElement.style.setProperty('--screen', `${screen.height}px`);
canvas.getBoundingClientRect = () => new DOMRect(0, 0, canvas.clientWidth, canvas.clientHeight);

// While the page loads, it shows how often the display can change: only half as often on a phone that saves power. Later, a slow game
// would look the same. So the game also waits for that if everything else is there at once.
const beats = [], Enough = 10;
const measured = new Promise(next => requestAnimationFrame(function beat(now) {
    if (beats.push(now) == Enough) next();
    if (!Module?._main) requestAnimationFrame(beat);
}));

// ---- once the game runs ----
canvas.addEventListener('webglcontextlost', e => e.preventDefault());   // or it would never come back
canvas.addEventListener('webglcontextrestored', EnableExtensions);   // also while the page still loads
function ListenToPhone() {
    let patience;
    const update = () => {
        if (!IsMine()) return Leave();
        const isLost = graphics.isContextLost();          // the phone may take back its graphics, and mostly returns them soon
        PutAside(document.hidden || isLost);
        clearTimeout(patience);
        if (isLost && !document.hidden) patience = setTimeout(() => End('ended'), 5000);
    };
    document.addEventListener('visibilitychange', update);
    addEventListener('pageshow', update);
    addEventListener('pagehide', () => PutAside(true));
    addEventListener('storage', e => e.key == Next ? Leave() : update());

    canvas.addEventListener('webglcontextlost', update);
    canvas.addEventListener('webglcontextrestored', () => { Module._RenewGraphics(); update(); });

    // The back key first leaves the full screen. But Android's browsers also leave it when they are put aside, and say so when they
    // are back, on a weak phone late: as a back key, that would resume the run. Firefox leaves it just before it hides the page, but has
    // taken the focus away by then.
    let wasFull = false, hiddenUntil = -Infinity;
    const back = () => { if (!document.hidden) Module._PressBack(); };
    addEventListener('popstate', back);
    document.addEventListener('visibilitychange', () => { wasFull = !!document.fullscreenElement; hiddenUntil = performance.now(); });
    document.addEventListener('fullscreenchange', () => {
        if (wasFull && !document.fullscreenElement && document.hasFocus() && performance.now() > hiddenUntil + 1000) back();
        wasFull = !!document.fullscreenElement;
    });

    // When a frame has failed, no matter in what, there won't be another.
    requestAnimationFrame(function turn(now) {
        if (isOver) return;
        requestAnimationFrame(turn);
        try { Module._TakeTurn(now); } catch (fault) { End('ended'); throw fault; }
    });

    addEventListener('touchcancel', Module._LetGo, true);
    screen.orientation?.addEventListener('change', () => {
        Module._LetGo();                                  // a finger that stays on the glass is somewhere else in the game now
        setTimeout(Module._MeasureScreen, 100);           // turned round, with the notch on the other side
    });
    update();
}
