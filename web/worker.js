// Keeps the game on the phone, so that it starts without the net. Browsers allow it only over https.
// A new version comes while the old one is played, and takes its place at the next start: index.html names all of its files, and is
// replaced when they are there.
const Index = './', Always = ['manifest.webmanifest', 'icon.png'];
const Kept = caches.open(`Bitsprint ${registration.scope}`);
const FilesOf = async index => [...new Set((await index.clone().text()).match(/\w{16}\.bin/g))];

addEventListener('install', e => e.waitUntil(Update()));
addEventListener('fetch', e => {
    const isStart = [registration.scope, registration.scope + 'index.html'].includes(e.request.url.replace(/[?#].*/, ''));
    e.respondWith(Kept.then(kept => kept.match(isStart ? Index : e.request)).then(answer => answer || fetch(e.request)));
    if (isStart) e.waitUntil(Update().catch(() => {}));   // later, when there is no net
});

async function Update() {
    const kept = await Kept, old = await kept.match(Index), index = await fetch(Index, {cache: 'no-cache'});
    if (!index.ok) throw Error(`${index.status}`);
    const files = await FilesOf(index), before = old ? await FilesOf(old) : [];
    if (!files.length) throw Error('not the game');       // the page of a network where one has to log in, say
    await kept.addAll(Always.map(file => new Request(file, {cache: 'no-cache'})));
    for (const file of files)
        if (!await kept.match(file)) await kept.add(new Request(file, {cache: 'force-cache'}));   // the page itself may just have fetched it
    await kept.put(Index, index);
    // The page that is open may still need files of the version before.
    for (const {url} of await kept.keys())
        if (![Index, ...Always, ...files, ...before].some(name => new URL(name, registration.scope).href == url)) await kept.delete(url);
}
