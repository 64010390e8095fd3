// Keeps the game on the phone, so that it starts without the net. Browsers allow it only over https.
// A new version comes while the old one is played, and takes its place at the next start: index.html names all of its files, and is
// replaced when they are there.
const Index = './', Always = ['manifest.webmanifest', 'icon.png'];
const Kept = caches.open(`Bitsprint ${registration.scope}`);
const FilesOf = index => [...new Set(index.match(/\w{16}\.bin/g))];

addEventListener('install', e => {
    skipWaiting();                                        // a worker with a fault is replaced at once
    e.waitUntil(Update());
});
addEventListener('fetch', e => {
    if (e.request.method == 'HEAD') return;               // it asks whether there is a net: see PagePing
    const isStart = [registration.scope, registration.scope + 'index.html'].includes(e.request.url.replace(/[?#].*/, ''));
    const isUseless = e.request.mode != 'navigate' && e.request.cache == 'reload';   // the page found what was kept damaged or too old
    const answer = Answer(e.request, isStart ? Index : e.request.url, isUseless);
    e.respondWith(answer);
    if (isStart || isUseless) e.waitUntil(answer.then(Update).catch(() => {}));   // later, when there is no net
});

async function Answer(request, name, isUseless) {
    try {
        const kept = await Kept, newer = isUseless && await fetch(request).catch(() => {});
        if (newer?.ok) await kept.delete(name);
        const answer = newer || await kept.match(name);
        if (answer) return answer;
    } catch {}                                            // the browser can't open what it kept
    return fetch(request);
}

async function Update() {
    const kept = await Kept, old = await kept.match(Index), answer = await fetch(Index, {cache: 'no-cache'}), index = await answer.text();
    if (!answer.ok) throw Error(`${answer.status}`);
    const files = FilesOf(index), before = old ? FilesOf(await old.text()) : [];
    if (!files.length || !index.includes('</html>')) throw Error('not the game');   // the page of a network where one has to log in, say, or a page that was cut off
    for (const file of Always) await kept.add(new Request(file, {cache: 'no-cache'})).catch(() => {});   // the game starts without them, too
    for (const file of files) if (!await kept.match(file)) await Keep(file);
    await kept.put(Index, new Response(index, {headers: {'Content-Type': 'text/html'}}));   // the answer itself starts no page if the server redirected it
    // The page that is open may still need files of the version before.
    for (const {url} of await kept.keys())
        if (![Index, ...Always, ...files, ...before].some(name => new URL(name, registration.scope).href == url)) await kept.delete(url);
}

// Only what can be unpacked: a damaged file would be handed out at every start.
async function Keep(file) {
    for (const cache of ['force-cache', 'reload']) {      // the page itself may just have fetched it
        const answer = await fetch(file, {cache}), copy = answer.clone();
        const isWhole = await answer.body.pipeThrough(new DecompressionStream('gzip')).pipeTo(new WritableStream()).then(() => true, () => false);
        if (answer.ok && isWhole) return (await Kept).put(file, copy);
    }
    throw Error(`${file} is missing or damaged`);
}
