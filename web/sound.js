// What sound.cpp asks of the browser. `sound` and `speaker` are made at the first touch: see phone.js.
addToLibrary({
    $voices: [],                                          // their volumes, and the frame at which each has nothing more to play
    SoundRate: silent => {
        if (sound && silent != speaker.isSilent) {
            speaker.isSilent = silent;
            speaker.gain.setTargetAtTime(silent ? 0 : 1, sound.currentTime, 0.005);
            if (silent) setTimeout(() => speaker.isSilent && sound.suspend(), 50); else sound.resume();
        }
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
    AddPiece: (voice, samples, frames, last) => {
        const to = voices[voice], rate = sound.sampleRate, now = Math.round(sound.currentTime * rate);
        const buffer = new AudioBuffer({length: frames, numberOfChannels: 2, sampleRate: rate});
        for (const side of [0, 1]) {
            const out = buffer.getChannelData(side);
            for (let i = 0, from = samples / 4 + side; i < frames; i++, from += 2) out[i] = HEAPF32[from];
        }
        if (to.end < now) to.end = now + (last ? 0 : Math.round(rate / 20));   // if this one began late, the next wouldn't join
        const piece = new AudioBufferSourceNode(sound, {buffer});
        piece.connect(to.volume);
        piece.start(to.end / rate);
        to.end += frames;
    },
    SecondsAhead: voice => voices[voice].end / sound.sampleRate - sound.currentTime,
    EndVoice: voice => {
        const {volume} = voices[voice];
        volume.gain.setTargetAtTime(0, sound.currentTime, 0.005);
        setTimeout(() => volume.disconnect(), 50);
    },
});
