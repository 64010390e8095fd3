// Fetches the game and starts it. pack.py puts the list of what there is to fetch here. phone.js follows in the page: from there come
// `graphics`, `canvas`, `measured`, TakeOver, ListenToPhone and End, which are needed once there is something to start.
const pieces = [/* pieces */];
let whole = 0;                                            // how many of all pieces are here

// ---- in a worker ----
// Unpacking takes time, which the game's frames need. So two workers do it: one for the program, and one for all the rest.
function Unpacker() {
    // Pieces share the line. So the next one is only asked for when little is left to come, or it would delay what is needed first.
    const Little = 200000, waiting = [], coming = new Set();   // bytes; pieces
    onmessage = ({data}) => { waiting.push(data); AskForNext(); };
    function AskForNext() {
        const left = () => [...coming].reduce((sum, {size, got}) => sum + size - got, 0);
        while (waiting.length && left() < Little) Get(waiting.shift());
    }
    function DontWaitFor(piece) { coming.delete(piece); AskForNext(); }
    const Pause = seconds => new Promise(next => {
        setTimeout(next, 1000 * seconds);
        addEventListener('online', next, {once: true});
    });

    async function Get(piece) {
        const {file, isProgram} = piece;
        piece.got = 0;
        coming.add(piece);
        for (let tries = 1;; tries++) {
            try {
                const unpacked = new Response(Receive(piece, tries == 1 ? 'default' : 'reload').pipeThrough(new DecompressionStream('gzip')), {headers: {'Content-Type': 'application/wasm'}});
                const content = isProgram ? await WebAssembly.compileStreaming(unpacked) : await unpacked.arrayBuffer();
                postMessage({file, content}, isProgram ? [] : [content]);
                return DontWaitFor(piece);
            } catch (fault) {
                // What the browser kept may have been damaged, but this came from the server.
                if (tries > 1 && fault instanceof WebAssembly.CompileError) return postMessage({file, isImpossible: true});
                postMessage({file, got: 0, halted: true, pageMayBeOld: tries > 1});
                if (tries > 1) DontWaitFor(piece);
                await Pause(Math.min(tries ** 2, 60));
            }
        }
    }

    // Streams a file. When the connection breaks, it goes on from there.
    function Receive(piece, cache) {
        const {file, url, size} = piece;
        let failures = 0, patience = 20;                  // tries without a byte, and seconds without one
        let isUseless = false;                            // true if it can't be unpacked
        return new ReadableStream({cancel: () => { isUseless = true; }, start: async to => {
            for (let got = 0; got < size && !isUseless;) {
                const stop = new AbortController(), before = got;
                let silence, pageMayBeOld = false;
                const giveUp = () => {
                    if (got == before) patience = Math.min(2 * patience, 160);   // some proxies first read a whole file, and then pass it on
                    stop.abort();
                };
                const listen = () => { clearTimeout(silence); silence = setTimeout(giveUp, 1000 * patience); };   // some broken connections never end
                try {
                    listen();
                    const answer = await fetch(url, {cache, signal: stop.signal, headers: got ? {Range: `bytes=${got}-`} : {}});
                    if (answer.status == 416) break;      // it is shorter than it should be
                    if (!answer.ok) {
                        pageMayBeOld = answer.status < 500 && answer.status != 429;   // otherwise the server is busy, and would refuse the next piece, too
                        if (pageMayBeOld) DontWaitFor(piece);
                        throw Error(`${url}: ${answer.status}`);
                    }
                    const begin = answer.status == 206 ? Number(/\d+/.exec(answer.headers.get('Content-Range'))) : 0;
                    let known = got - begin;              // not every server can begin in the middle
                    const reader = answer.body.getReader();
                    for (let part; !(part = await reader.read()).done;) {
                        listen();
                        const fresh = part.value.subarray(known);
                        known -= part.value.length - fresh.length;
                        if (!fresh.length) continue;
                        to.enqueue(fresh);
                        postMessage({file, got: piece.got = got += fresh.length});
                        AskForNext();
                    }
                    if (got == before) break;             // the browser has kept only a part of it
                    if (got < size) throw Error(`${url}: cut off`);
                } catch {
                    if (isUseless) return;
                    postMessage({file, got, halted: true, pageMayBeOld});
                    failures = got == before ? failures + 1 : 0;
                    await Pause(Math.min(1 + failures, 10));
                } finally {
                    clearTimeout(silence);
                    stop.abort();
                }
            }
            if (!isUseless) to.close();
        }});
    }
}
const code = URL.createObjectURL(new Blob([`(${Unpacker})()`]));
const [forProgram, forFiles] = [0, 0].map(() => new Worker(code));

// ---- in the page ----
const asked = {};                                         // pieces that are fetched, by their files
forProgram.onmessage = forFiles.onmessage = ({data: {file, got, halted, content, isImpossible, pageMayBeOld}}) => {
    if (isImpossible) return End('impossible');
    const {piece, take} = asked[file];
    piece.got = content ? piece.size : Math.min(got, piece.size - 1);   // whole only when it is unpacked, as the game begins to use it then
    piece.halted = halted;
    ShowProgress();
    if (pageMayBeOld) LookForNewVersion(file);
    if (!content) return;
    if (++whole == pieces.length) navigator.serviceWorker?.register('worker.js').catch(() => {});   // forbidden
    take(content);
};

// Tries again until it has the whole piece, unpacked.
const Fetch = piece => new Promise(take => {
    asked[piece.file] = {piece, take};
    const isProgram = 'program.wasm' in piece.holds;
    (isProgram ? forProgram : forFiles).postMessage({file: piece.file, size: piece.size, url: new URL(piece.file, location).href, isProgram});
});

// Perhaps the browser has kept an old index.html, whose files are gone from the server. An icon on the home screen has no reload button.
let isLooking = false;
async function LookForNewVersion(file) {
    const isPlaying = () => Module?.Deliver && !Module._IsLoading() && !document.hidden;   // a hidden game has saved
    if (isLooking || isPlaying()) return;
    isLooking = true;
    const newest = await fetch(location, {cache: 'reload', signal: AbortSignal.timeout?.(20000)}).then(answer => answer.text()).catch(() => '');
    isLooking = false;
    if (/\w{16}\.bin/.test(newest) && !newest.includes(file) && !isPlaying()) location.reload();
}

// Returns the names and contents of the files in the piece.
async function Unpack(piece) {
    const bytes = new Uint8Array(await Fetch(piece));
    let at = 0;
    return Object.entries(piece.holds).map(([name, size]) => [name, bytes.subarray(at, at += size)]);
}

const Share = (...kinds) => {
    const of = pieces.filter(piece => kinds.includes(piece.when)), sum = size => of.reduce((all, piece) => all + (size(piece) || 0), 0);
    return sum(piece => piece.got) / sum(piece => piece.size);
};
function ShowProgress() {
    const halted = pieces.some(piece => piece.halted);
    if (Module?.Deliver) return Module.Deliver(Share('start', 'lesson'), Share('start', 'season', 'lesson', 'effects', 'rest'), halted);
    document.getElementById('progress').value = Share('program', 'start');
    document.body.classList.toggle('offline', halted);
}

// At once, before the rest of the page is read.
const Program = name => Fetch(pieces.find(piece => piece.holds[name]));
const program = Program('program.wasm'), script = Program('program.js');
const first = Promise.all(pieces.filter(piece => piece.when == 'start').map(Unpack)).then(all => all.flat());
const later = pieces.filter(piece => !['program', 'start'].includes(piece.when));
for (const piece of later) piece.files = Promise.all([program, first]).then(() => Unpack(piece));

var Module;
addEventListener('DOMContentLoaded', async () => {
    if (!window.WebAssembly || !window.WebGL2RenderingContext || !window.DecompressionStream) return End('impossible');
    if (!graphics) return End('refused');                 // browsers do that after graphics have failed several times
    const [files] = await Promise.all([first, TakeOver(), measured]);
    Module = {
        canvas,
        instantiateWasm: (imports, started) => {
            program.then(program => WebAssembly.instantiate(program, imports)).then(instance => started(instance)).catch(fault => {   // the game starts in there
                End('ended');
                throw fault;
            });
            return {};
        },
        preRun: () => {
            const names = pieces.flatMap(piece => Object.keys(piece.holds));
            for (const folder of new Set(names.map(name => name.replace(/\/?[^/]*$/, '')))) Module.FS.mkdirTree(folder || '/');
            for (const [name, content] of files.splice(0)) Module.FS.writeFile(name, content, {canOwn: true});
        },
        postRun: ListenToPhone,
    };
    document.body.append(Object.assign(document.createElement('script'), {src: URL.createObjectURL(new Blob([await script]))}));
});
