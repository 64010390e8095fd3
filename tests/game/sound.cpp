// Effects and music on a limited number of sources, without a device.
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "game/core/MusicTrackSO.h"
#include "game/core/SettingsManager.h"
#include "game/core/SoundEventSO.h"
#include "game/core/SoundManager.h"
#include "game/enemies/ObjectShooter.h"
#include "game/hud/SummaryScreen.h"
#include "game/menus/SettingsScreen.h"
#include "game/run/GameplayManager.h"
#include "tests/game/track.h"
#include "tests/test.h"
#include <algorithm>
#include <set>

TEST("sounds: sources are reused, the budget holds, and music fades in real time") {
    static AudioClip second;
    second.name = "second";
    second.frames = second.rate;
    second.samples = std::make_unique<int16_t[]>(size_t(second.frames) * 2);
    Assets::LoadText("test-source { AudioSource }  test-sounds { SoundManager { sfxSourcePrefab: test-source, initialPoolSize: 2, maxAdditionalSources: 1 } @musicSource { AudioSource } }", "sounds.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-sounds"))->GetComponent<SoundManager>();
    auto playing = [&] { std::vector<AudioSource*> all; manager->gameObject->GetComponentsInChildren(all); int n = 0; for (auto* s : all) n += s->IsPlaying(); return n; };

    SoundEventSO effect;
    effect.clip = &second;
    for (int i = 0; i < 5; i++) manager->PlaySFX(&effect);
    CHECK_EQUAL(playing(), 3);
    Wait(1.5);
    CHECK_EQUAL(playing(), 0);

    MusicTrackSO track;
    track.clip = &second;
    track.defaultVolume = 0.5f;
    SettingsManager::SetMusicVolume(0.8f);
    manager->PlayMusic(&track);
    CHECK_NEAR(manager->musicSource->volume, 0.4, 1e-6);
    Time::timeScale = 0;
    manager->StopMusic(1);
    Wait(0.6);
    CHECK(playing() == 1 && manager->musicSource->volume < 0.3f);
    manager->PlayMusic(&track);                           // a fade that was running doesn't stop the new music
    Wait(1.5);
    CHECK_EQUAL(playing(), 1);
    manager->StopMusic(1);
    Wait(1.5);
    CHECK_EQUAL(playing(), 0);
    CHECK_NEAR(manager->musicSource->volume, 0.8, 1e-6);
}

TEST("sounds: each melody goes on for as long as there are notes to play, and starts over after a pause") {
    static AudioClip note;
    note.frames = note.rate / 100;
    note.samples = std::make_unique<int16_t[]>(size_t(note.frames) * 2);
    Assets::LoadText("note-source { AudioSource }  test-notes { SoundManager { sfxSourcePrefab: note-source, initialPoolSize: 1, maxAdditionalSources: 0 } }", "notes.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-notes"))->GetComponent<SoundManager>();
    SoundEventSO coin;
    coin.clip = &note;
    coin.melody = {0, 12, 24};
    SoundEventSO sign;
    sign.clip = &note;
    sign.melody = {36, 48};
    auto hear = [&](int notes, bool hasSigns = false) {
        std::string heard;
        for (int i = 0; i < notes; i++, Wait(0.1)) {
            if (hasSigns) manager->PlaySFX(&sign);
            manager->PlaySFX(&coin);
            heard += char('0' + RoundHalfEven(std::log2(manager->gameObject->GetComponentInChildren<AudioSource>()->pitch)));
        }
        Wait(1);
        return heard;
    };
    CHECK_EQUAL(hear(5), "01222");
    CHECK_EQUAL(hear(5, true), "01222");
    coin.melodyLoop = 2;
    CHECK_EQUAL(hear(8), "01212121");
    coin.melodyLoop = 7;                                  // more than it has
    CHECK_EQUAL(hear(5), "01201");
}

static void Arrive(AudioClip& clip) {                     // a second of silence
    clip.frames = clip.rate;
    clip.samples = std::make_unique<int16_t[]>(size_t(clip.frames) * 2);
}

TEST("sounds: a track waits for its beat, which comes at once when it is called") {
    static AudioClip calm, driving;
    for (AudioClip* clip : {&calm, &driving}) Arrive(*clip);
    Assets::LoadText("test-beat { SoundManager @musicSource { AudioSource } }", "beat.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-beat"))->GetComponent<SoundManager>();
    MusicTrackSO track;
    track.clip = &driving;
    track.introClip = &calm;
    for (int run = 0; run < 2; run++) {                   // the next level waits again
        manager->PlayMusic(&track);
        if (run > 0) {                                    // until the previous music has faded out
            Wait(0.2);
            CHECK(manager->musicSource->clip == &driving && manager->musicSource->volume < 0.5f);
            Wait(0.2);
        }
        CHECK(manager->musicSource->clip == &calm && manager->musicSource->IsPlaying());
        CHECK(manager->musicSource->volume > 0.5f);
        manager->StartBeat();
        CHECK(manager->musicSource->clip == &driving);
        CHECK_EQUAL(manager->musicSource->Began(), Time::realtime);
        Wait(0.1);
        manager->StartBeat();                             // once
        CHECK(manager->musicSource->Began() < Time::realtime);
    }
    const double began = manager->musicSource->Began();
    manager->PlayMusic(&calm, true);
    Wait(0.1);
    manager->PlayMusic(&driving, true);                   // asked for again before it was gone
    Wait(0.5);
    CHECK_EQUAL(manager->musicSource->clip, &driving);
    CHECK_EQUAL(manager->musicSource->Began(), began);
    CHECK(manager->musicSource->volume > 0.5f);

    manager->PlayMusic(&track);
    manager->StopMusic(0);
    manager->StartBeat();                                 // too late: nothing waits for it any more
    CHECK(!manager->musicSource->IsPlaying());
}

TEST("sounds: music that is still on its way takes over when it has come, and until then the last one goes on") {
    static AudioClip calm, late;
    Arrive(calm);
    Assets::LoadText("test-late { SoundManager @musicSource { AudioSource } }", "late.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-late"))->GetComponent<SoundManager>();
    AudioSource& source = *manager->musicSource;
    MusicTrackSO track;
    track.clip = &late;
    track.introClip = &calm;
    const double began = Time::realtime;
    for (int run = 0; run < 2; run++) {                   // the same level again, while the music still hasn't come
        manager->PlayMusic(&track);
        manager->StartBeat();
        Wait(1);
        CHECK(source.clip == &calm && source.Began() == began && source.volume > 0.5f);
    }
    Arrive(late);
    Wait(0.5);
    CHECK(source.clip == &late && source.IsPlaying() && source.volume > 0.5f);
}

TEST("sounds: music loops unless it is to play once, and then it begins when it has come") {
    static AudioClip song, late;
    Arrive(song);
    Assets::LoadText("test-once { SoundManager @musicSource { AudioSource } }", "once.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-once"))->GetComponent<SoundManager>();
    ISoundService& sounds = *manager;
    auto plays = [&](const AudioClip& clip) { return manager->musicSource->clip == &clip && manager->musicSource->IsPlaying(); };
    auto endsAfter = [&](const AudioClip& clip) {
        Wait(0.5);
        const bool began = plays(clip);
        Wait(1);
        return began && !plays(clip);
    };
    sounds.PlayMusic(&song);
    Wait(1.5);
    CHECK(plays(song));
    sounds.PlayMusic(&song, false);
    CHECK(endsAfter(song));
    sounds.PlayMusic(&late, false);
    Wait(1);
    Arrive(late);
    CHECK(endsAfter(late));

    MusicTrackSO track;
    track.clip = &song;
    track.introClip = &late;
    track.loop = false;
    sounds.PlayMusic(&track);
    Wait(1.5);
    CHECK(plays(late));                                   // until the beat
    sounds.StartBeat();
    CHECK(endsAfter(song));
}

TEST("sounds: the music gets quieter behind the pause menu only, and comes back") {
    Assets::LoadText("test-music { TimeManager  SoundManager @musicSource { AudioSource { group: Test } } }", "music.txt");
    Instantiate(Assets::Find<Template>("test-music"));
    auto* run = (new GameObject("run"))->AddComponent<GameplayManager>();
    for (auto state : {GameplayState::Playing, GameplayState::Paused, GameplayState::LevelComplete, GameplayState::Paused, GameplayState::Playing}) {
        run->SetState(state);                             // the results stop time as well
        Wait(1);
        if (state == GameplayState::Paused) CHECK(AudioMixer::Level("Test") < -6);
        else CHECK_EQUAL(AudioMixer::Level("Test"), 0);
    }
}

TEST("sounds: behind the settings the music is as loud as in a run, and quieter again when they close during the pause") {
    Assets::LoadText("test-volume { TimeManager  SoundManager @musicSource { AudioSource { group: Test } } }", "volume.txt");
    Instantiate(Assets::Find<Template>("test-volume"));
    (new GameObject("run"))->AddComponent<GameplayManager>()->SetState(GameplayState::Paused);
    for (int visit = 0; visit < 2; visit++) {
        Wait(1);
        CHECK(AudioMixer::Level("Test") < -6);
        auto* settings = (new GameObject("settings"))->AddComponent<SettingsScreen>();
        settings->OnShow();
        Wait(1);
        CHECK_EQUAL(AudioMixer::Level("Test"), 0);
        Destroy(settings->gameObject);
    }
    Wait(1);
    CHECK(AudioMixer::Level("Test") < -6);
    (new GameObject("summary"))->AddComponent<SummaryScreen>()->OnShow();   // of a run that was left
    Wait(1);
    CHECK_EQUAL(AudioMixer::Level("Test"), 0);
}

TEST("sounds: a loop is heard near the player, while the world moves, and as long as its object exists") {
    Track track;
    Track::Ground(-20, 60);
    (new GameObject("sounds"))->AddComponent<SoundManager>();
    GameObject* laser = Instantiate(Assets::Find<Template>("laser-wire"), {4, 0});
    auto hum = laser->GetComponent<AudioSource>();
    auto heard = [&](float x) {
        laser->SetPosition({x, 0});
        Wait(0.3);
        return hum->IsPlaying() ? hum->volume : 0;
    };
    const float near = heard(4), further = heard(7);
    CHECK(near > further && further > 0);
    CHECK_EQUAL(heard(30), 0);
    Time::timeScale = 0;
    CHECK_EQUAL(heard(4), 0);
    Time::timeScale = 1;
    CHECK_NEAR(heard(4), near, 0.01);
    laser->SetActive(false);
    CHECK(!hum->IsPlaying());
}

TEST("sounds: a shot is heard only if the shooter is in view") {
    Track track;
    Assets::LoadText("shot-source { AudioSource }  shot-sounds { SoundManager { sfxSourcePrefab: shot-source } }", "shots.txt");
    GameObject* sounds = Instantiate(Assets::Find<Template>("shot-sounds"));
    auto* camera = new GameObject("camera");
    camera->SetPosition({0, 0, -10});
    camera->AddComponent<Camera>();
    auto* shooter = (new GameObject("shooter"))->AddComponent<ObjectShooter>();
    shooter->SetConfig(Assets::Find<ShootingConfigSO>("spitting"));
    for (auto [x, heard] : {std::pair{40.f, false}, {5.f, true}, {-40.f, false}}) {
        shooter->gameObject->SetPosition({x, 3});
        shooter->ForceShoot();
        std::vector<AudioSource*> sources;
        sounds->GetComponentsInChildren(sources);
        CHECK_EQUAL(std::ranges::any_of(sources, &AudioSource::IsPlaying), heard);
        Wait(2);
    }
}

static std::vector<float> Heard(double seconds) {
    std::vector<float> out(size_t(seconds * 44100) * 2);
    RecordSound(out, 44100);
    return out;
}
static float Loudest(const std::vector<float>& heard) { return std::max(std::ranges::max(heard), -std::ranges::min(heard)); }

TEST("sounds: however many play at once, the mix is never too loud, and silent while the game is in the background") {
    static AudioClip loud;
    loud.frames = loud.rate;
    auto samples = std::make_unique<int16_t[]>(size_t(loud.frames) * 2);
    for (int i = 0; i < 2 * loud.frames; i++) samples[size_t(i)] = i / 200 % 2 ? 30000 : -30000;
    loud.samples = std::move(samples);
    std::vector<AudioSource*> sources;
    for (int i = 0; i < 10; i++) {
        sources.push_back((new GameObject("loud"))->AddComponent<AudioSource>());
        sources.back()->clip = &loud;
        sources.back()->Play();
    }
    float loudest = Loudest(Heard(0.1));
    CHECK(loudest > 0.75f && loudest < 0.85f);            // below 1, as the wave may rise higher between samples
    SetSoundPaused(true);
    Heard(0.1);
    CHECK_EQUAL(Loudest(Heard(0.1)), 0);
    SetSoundPaused(false);
    CHECK(Loudest(Heard(0.1)) > 0.75f);
    for (AudioSource* source : sources) source->Stop();
    Heard(0.1);
    CHECK_EQUAL(Loudest(Heard(0.1)), 0);
    StopSound();
}

TEST("sounds: many equal ones at once are hardly louder than one") {
    static AudioClip tone;
    tone.frames = tone.rate / 4;
    auto samples = std::make_unique<int16_t[]>(size_t(tone.frames) * 2);
    std::ranges::fill(std::span(samples.get(), size_t(tone.frames) * 2), int16_t(8000));
    tone.samples = std::move(samples);
    Assets::LoadText("chorus-source { AudioSource }  test-chorus { SoundManager { sfxSourcePrefab: chorus-source } }", "chorus.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-chorus"))->GetComponent<SoundManager>();
    SoundEventSO coin;
    coin.clip = &tone;
    auto loudness = [&](int count) {
        Wait(0.5);
        Heard(0.5);
        for (int i = 0; i < count; i++) manager->PlaySFX(&coin);
        Heard(0.01);                                      // until those that were cut off have faded out
        return Loudest(Heard(0.1));
    };
    const float one = loudness(1);
    CHECK(one > 0.2f);
    CHECK(loudness(8) < 1.3f * one);
    CHECK(loudness(100) > 0.9f * one);                    // a shower of coins doesn't fall silent
    CHECK_NEAR(loudness(1), one, 0.01);
    StopSound();
}

TEST("sounds: music loops without a gap or a click") {
    Heard(0.5);                                           // after a loud test, the mixer is still quieter
    auto source = (new GameObject("music"))->AddComponent<AudioSource>();
    source->clip = Assets::Find<AudioClip>("run-music");
    source->loop = true;
    source->Play();
    const auto beginning = Heard(0.5);
    Heard((source->clip->frames - source->clip->rate + 0.5) / source->clip->rate);
    const auto heard = Heard(1);                          // half a second before its end, and as much after
    CHECK(std::equal(beginning.begin() + 4000, beginning.end() - 4000, heard.begin() + long(heard.size() / 2) + 4000, [](float a, float b) { return std::abs(a - b) < 0.001f; }));
    auto jump = [&](size_t from, size_t to) {
        float most = 0;
        for (size_t i = from; i < to; i++) most = std::max(most, std::abs(heard[i + 2] - heard[i]));
        return most;
    };
    const size_t seam = heard.size() / 2;
    CHECK(jump(seam - 200, seam + 200) < 2 * jump(2000, seam - 2000));
    CHECK(Loudest({heard.begin() + long(seam) - 2000, heard.begin() + long(seam) + 2000}) > 0.01f);
    source->Stop();
    Heard(0.1);
    StopSound();
}

TEST("sounds: an effect that is repeated differs a little each time") {
    Assets::LoadText("step-source { AudioSource }  test-steps { SoundManager { sfxSourcePrefab: step-source, initialPoolSize: 3 } }", "steps.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-steps"))->GetComponent<SoundManager>();
    SoundEventSO step;
    step.clip = Assets::Find<AudioClip>("land");
    step.vary = 1;
    for (int i = 0; i < 3; i++) manager->PlaySFX(&step);
    std::vector<AudioSource*> played;
    manager->gameObject->GetComponentsInChildren(played);
    std::set<float> pitches;
    for (auto* source : played) {
        pitches.insert(source->pitch);
        CHECK(source->pitch > 0.94f && source->pitch < 1.06f);
    }
    CHECK_EQUAL(pitches.size(), 3u);
}
