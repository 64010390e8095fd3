// What the game asks of the browser, called from main.cpp.
addToLibrary({
    PageMemory: () => 1024 * (navigator.deviceMemory || 4),   // some browsers don't say
    PageNetwork: () => !navigator.onLine ? 0 : navigator.connection?.type == 'cellular' ? 1 : 2,
    PageRefresh: index => beats[index] ?? 0,
    PageIsTested: () => navigator.webdriver,
    PageVibrate: () => { navigator.vibrate?.(30) },
    PageIsUpright: () => upright.matches,
    PageInset: side => {
        const sides = ['Left', 'Top', 'Right', 'Bottom', 'Left'], style = getComputedStyle(document.getElementById('insets'));
        return parseFloat(style['padding' + sides[side + upright.matches]]) * devicePixelRatio;
    },
    // The saved texts, as TextStore describes them.
    PageRead__deps: ['$stringToNewUTF8'],
    PageRead: path => {
        const text = Kept(UTF8ToString(path));
        return text === null ? 0 : stringToNewUTF8(text);
    },
    PageReplace__deps: ['$stringToNewUTF8'],
    PageReplace: (path, text) => {
        const name = UTF8ToString(path);
        try {
            if (!IsMine()) throw Error('another page plays');
            if (Kept(name) !== null) localStorage.setItem(name + '.previous', Kept(name));
            localStorage.setItem(name, UTF8ToString(text));
            CopySoon();
            return 0;
        } catch (fault) { return stringToNewUTF8(fault.message); }   // also when the browser forbids it, or its disk is full
    },
    PageMove: (path, to) => {
        const name = UTF8ToString(path), text = Kept(name);
        localStorage.removeItem(name);                    // first, as there may be no room for both
        Keep(UTF8ToString(to), text);
    },
    PageAskToKeep: () => { if (!/Firefox/.test(navigator.userAgent)) navigator.storage?.persist?.() },   // Firefox would cover the game with a question
    // What the first picture doesn't show comes while the game runs. Until then those files are empty.
    PageTakeRest__deps: ['$FS', '$effects', '$stringToNewUTF8', 'malloc', 'free'],
    PageTakeRest: () => {
        for (const name of later.flatMap(piece => Object.keys(piece.holds))) FS.writeFile(name, '');
        for (const piece of later) piece.files.then(files => {
            for (const [name, content] of files.splice(0)) {   // or they would stay in memory
                const take = () => FS.writeFile(name, content, {canOwn: true});
                if (piece.when == 'effects') takeEffect(name, content).catch(take);
                else if (piece.when == 'music') takeMusic(name, content);
                else take();
            }
            ShowProgress();
        });
        Module.Deliver = _Deliver;
        ShowProgress();

        // The browser unpacks effects on a thread of its own, if it can: see sound.cpp.
        const decoder = new OfflineAudioContext(2, 1, 44100);
        const clipOf = name => stringToNewUTF8(name.match(/([^/]*)\.ogg$/)[1]);
        async function takeEffect(name, content) {
            const effect = await decoder.decodeAudioData(content.slice().buffer), clip = clipOf(name);
            effects[_TakeEffect(clip, effect.length)] = effect;
            _free(clip);
        }
        function takeMusic(name, content) {
            const packed = _malloc(content.length);
            if (!packed) return;                          // the phone's memory is full: the game goes on without it
            const clip = clipOf(name);
            HEAPU8.set(content, packed);
            _TakeMusic(clip, packed, content.length);
            _free(clip);
        }
    },
    PagePing__deps: ['IsKept', 'TakeAnswer'],
    PagePing: (address, answer) => {
        const stop = new AbortController(), watch = setInterval(() => _IsKept(answer) || stop.abort(), 100);
        fetch('//' + UTF8ToString(address), {method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal: stop.signal})
            .then(({type, status}) => type == 'opaque' || status < 400, () => false)   // opaque: browsers hide the status of other servers
            .then(answers => { clearInterval(watch); _TakeAnswer(answer, answers); });
    },
    PageShow: () => { document.body.className = 'started' },
    PageEnded: () => End('ended'),
});
