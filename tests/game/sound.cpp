// Effects and music on a limited number of sources, without a device.
#include "engine/base/time.h"
#include "game/core/MusicTrackSO.h"
#include "game/core/SettingsManager.h"
#include "game/core/SoundEventSO.h"
#include "game/core/SoundManager.h"
#include "game/core/TimeManager.h"
#include "tests/game/track.h"
#include "tests/test.h"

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

TEST("sounds: a track waits for its beat, and plays on with it") {
    static AudioClip calm, driving;
    for (AudioClip* clip : {&calm, &driving}) clip->frames = clip->rate, clip->samples = std::make_unique<int16_t[]>(size_t(clip->frames) * 2);
    Assets::LoadText("test-beat { SoundManager @musicSource { AudioSource } }", "beat.txt");
    auto manager = Instantiate(Assets::Find<Template>("test-beat"))->GetComponent<SoundManager>();
    MusicTrackSO track;
    track.clip = &driving;
    track.introClip = &calm;
    track.loopStart = 0.5f;
    for (int run = 0; run < 2; run++) {                   // the next level waits again
        manager->PlayMusic(&track);
        CHECK(manager->musicSource->clip == &calm);
        manager->StartBeat();
        CHECK(manager->musicSource->clip == &driving);
        CHECK_NEAR(manager->musicSource->PlayedTo(), 0.5, 1e-3);
        manager->StartBeat();                             // once
        CHECK(manager->musicSource->IsPlaying());
    }
}

TEST("sounds: the music steps back while the game is paused, and returns") {
    Assets::LoadText("test-music { TimeManager  SoundManager @musicSource { AudioSource { group: Test } } }", "music.txt");
    GameObject* managers = Instantiate(Assets::Find<Template>("test-music"));
    auto time = managers->GetComponent<TimeManager>();
    time->PauseGame();
    Wait(1);
    CHECK(AudioMixer::Level("Test") < -6);
    time->ResumeGame();
    Wait(1);
    CHECK_EQUAL(AudioMixer::Level("Test"), 0);
}

TEST("sounds: what hums is heard near the player, while the world moves, and as long as it is there") {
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
