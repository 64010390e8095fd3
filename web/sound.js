// What sound.cpp asks of the browser. phone.js defines WatchClock and Resume, and makes `sound` and `speaker` at the first touch.
addToLibrary({
    $voices: [],                                          // their volumes, and the frame at which each has nothing more to play; effects play by themselves
    SoundRate: silent => {
        if (sound && silent != speaker.isSilent) {
            speaker.isSilent = silent;
            speaker.gain.setTargetAtTime(silent ? 0 : 1, sound.currentTime, 0.005);
            if (silent) setTimeout(() => speaker.isSilent && sound.suspend(), 50); else Resume();
            clock = undefined;                            // it may need a while
        }
        if (sound) WatchClock();
        return !silent && sound?.state == 'running' ? sound.sampleRate : 0;
    },
    BeginVoice__deps: ['$voices'],
    BeginVoice: voice => {
        const volume = new GainNode(sound);
        volume.connect(speaker);
        voices[voice] = {volume, end: 0};
    },
    SetVolume: (voice, gain) => {
        const {volume, end} = voices[voice];
        if (end) volume.gain.setTargetAtTime(gain, sound.currentTime, 0.005); else volume.gain.value = gain;
    },
    $effects: {},                                         // unpacked, by the addresses of their clips
    PlayEffect__deps: ['$voices', '$effects'],
    PlayEffect: (voice, clip, loops) => {
        const {volume} = voices[voice], effect = new AudioBufferSourceNode(sound, {buffer: effects[clip], loop: loops});
        effect.connect(volume);
        effect.start();
        voices[voice] = {volume, effect, end: Infinity};
    },
    SetSpeed: (voice, speed) => { voices[voice].effect.playbackRate.value = speed; },
    AddPiece: (voice, left, right, frames, last) => {
        const to = voices[voice], rate = sound.sampleRate, now = Math.round(sound.currentTime * rate);
        const buffer = new AudioBuffer({length: frames, numberOfChannels: 2, sampleRate: rate});
        [left, right].forEach((from, side) => buffer.copyToChannel(HEAPF32.subarray(from / 4, from / 4 + frames), side));
        if (to.end < now) to.end = now + (last ? 0 : Math.round(rate / 20));   // if this one began late, the next wouldn't join
        const piece = new AudioBufferSourceNode(sound, {buffer});
        piece.connect(to.volume);
        piece.start(to.end / rate);
        to.end += frames;
    },
    SecondsAhead: voice => voices[voice].end / sound.sampleRate - sound.currentTime,
    EndVoice: voice => {
        const {volume, effect} = voices[voice];
        volume.gain.setTargetAtTime(0, sound.currentTime, 0.005);
        effect?.stop(sound.currentTime + 0.05);
        setTimeout(() => volume.disconnect(), 50);
    },
});
