// The game as a page in a phone's browser. phone.js calls each frame and passes on what the phone does, load.js tells what has been
// loaded, and page.js does what the game asks of the browser.
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/loop.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include "engine/scene/answer.h"
#include "engine/sound/sound.h"
#include "engine/storage/storage.h"
#include "engine/ui/pointer.h"
#include "game/analytics/FirebaseAnalyticsProvider.h"
#include "game/core/Delivery.h"
#include "game/core/IRun.h"
#include "game/core/SceneLoader.h"
#include "game/game.h"
#include "web/sound.h"
#include <SDL_events.h>
#include <algorithm>
#include <cstdlib>
#include <emscripten.h>

// Defined in page.js.
extern "C" {
int PageMemory();                                         // in MB
int PageNetwork();                                        // returns a Network
double PageRefresh(int index);                            // the time of a refresh of the display while the page loaded, in ms. 0: there were no more
void PageVibrate();
bool PageIsTested();                                      // true if a program plays it
bool PageIsUpright();                                     // true if the phone is held upright: then the game lies on its side
double PageInset(int side);                               // pixels that a notch or rounded corners take. Sides: left, top, right, bottom
char* PageRead(const char* path);                         // the text has to be freed. nullptr if there is none
char* PageReplace(const char* path, const char* text);    // returns what went wrong, which has to be freed, or nullptr
void PageMove(const char* path, const char* to);
void PageAskToKeep();                                     // asks the browser never to delete what is saved
void PageTakeRest();                                      // fetches the files that come later: see Delivery
void PagePing(const char* address, Answer<bool>* answer);
void PageShow();                                          // shows the game in place of what stood there
void PageEnded();
}

namespace {
// Browsers hide how strong a phone is, but all phones with so much memory have the rest, too.
constexpr int StrongMemory = 8192, StrongProcessors = 8, StrongShaderLevel = 50;   // StrongMemory is in MB

double last = 0;                                          // the time of the last frame, in seconds
RefreshPace pace;
int untouchable = 0;                                      // how many pictures are still to come until touches count
double Now() { return emscripten_get_now() / 1000; }

int TurnTouch(void*, SDL_Event* e) {
    if (e->type < SDL_FINGERDOWN || e->type > SDL_FINGERMOTION || !PageIsUpright()) return 1;
    const float x = e->tfinger.x, shape = Screen::Aspect();
    e->tfinger.x = e->tfinger.y / shape;
    e->tfinger.y = 1 - x * shape;
    return 1;
}

int MeasureRefreshRate() {
    std::vector<double> spans;
    for (int i = 1; PageRefresh(i) > 0; i++) spans.push_back((PageRefresh(i) - PageRefresh(i - 1)) / 1000);
    const int rate = RefreshPace::MeasureRate(spans);
    return rate > 0 ? rate : Screen::refreshRate;
}

std::optional<std::string> TakeText(char* text) {
    if (!text) return {};
    std::string taken = text;
    std::free(text);
    return taken;
}

Rect SafeArea() {
    const float left = float(PageInset(0)), top = float(PageInset(1)), right = float(PageInset(2)), bottom = float(PageInset(3));
    return {left, bottom, float(Screen::width) - left - right, float(Screen::height) - top - bottom};
}
}

// Called by phone.js, except for Deliver and IsLoading: load.js calls those.
extern "C" {
EMSCRIPTEN_KEEPALIVE void TakeTurn(double time) {          // of the display's refresh, in ms. So frames are as long as their pictures are seen
    App::PollEvents();
    const double now = time / 1000;
    if (!pace.IsDue(now) || GameIsAside()) return;
    if (untouchable > 0) {
        untouchable--;
        Input::NextFrame();                               // takes what was touched until now, without effect
    }
    const double seconds = std::max(0., now - std::exchange(last, now));   // `last` may be later: see PutAside
    Time::utc = SystemUtc() - seconds;                    // the frame adds them
    RunPicture(seconds);
    PlayVoices();
    if (Time::frameCount == 1) PageShow();
    if (!Quitting()) return;
    EndGame();
    PageEnded();
}
EMSCRIPTEN_KEEPALIVE void PutAside(int aside) {
    App::PollEvents();                                    // what the player did until now
    PutGameAside(aside);
    last = Now();                                         // the time while it was aside doesn't count
    PlayVoices();                                         // silences them while the game is aside
}
EMSCRIPTEN_KEEPALIVE void LetGo() {                        // the system took over the fingers: that is no click
    App::PollEvents();                                    // first what they have done until now, or it would look like new fingers
    Pointers::Release();
    Input::Release();
}
EMSCRIPTEN_KEEPALIVE void MeasureScreen() { Screen::safeArea = SafeArea(); }
EMSCRIPTEN_KEEPALIVE void PressBack() {
    Input::FeedKey("Escape", true);
    Input::FeedKey("Escape", false);
}
EMSCRIPTEN_KEEPALIVE void RenewGraphics() {                // what was sent to the graphics card was lost
    Graphics::context++;
    untouchable = 2;                                      // drawing the first one takes long, and until then the player sees nothing
}
EMSCRIPTEN_KEEPALIVE void Deliver(float ofLesson, float ofAll, int halted) {
    Delivery::ofLesson = ofLesson;
    Delivery::ofAll = ofAll;
    Delivery::halted = halted;
}
EMSCRIPTEN_KEEPALIVE bool IsLoading() { return SceneLoader::Instance && SceneLoader::Instance->IsLoading(); }
}

// Only PagePing calls these. Nobody asks yet, so the linker leaves them all out.
extern "C" {
bool IsKept(Answer<bool>* answer) { return answer->IsKept(); }
void TakeAnswer(Answer<bool>* answer, bool answers) { answer->Give(answers); delete answer; }
}
Answer<bool> Device::Ping(const std::string& address) {
    const Answer<bool> answer;
    PagePing(address.c_str(), new Answer(answer));
    return answer;
}

int main() {
    setenv("SDL_AUDIODRIVER", "none", 1);                 // see sound.cpp
    Random::Seed(Random::NewSeed());
    TextStore::read = [](const std::string& path) { return TakeText(PageRead(path.c_str())); };
    TextStore::replace = [](const std::string& path, const std::string& text) { return TakeText(PageReplace(path.c_str(), text.c_str())).value_or(""); };
    TextStore::move = [](const std::string& path, const std::string& to) { PageMove(path.c_str(), to.c_str()); };
    TextStore::isSlow = false;
    SetDataFolder("bitsprint");
    static const EventToken ran = IRun::OnResult.Listen([](const RunResult&) { PageAskToKeep(); });   // the player has something to lose
    App::handlers = {PutGameAside, FocusGame, QuitGame};
    SDL_SetEventFilter(TurnTouch, nullptr);
    Device::SafeArea = SafeArea;
    Graphics::isRemote = true;
    if (!App::Open({.title = GameTitle})) return PageEnded(), 1;
    Device::isGuessed = Device::isPhone = true;
    Screen::refreshRate = MeasureRefreshRate();
    Device::memory = PageMemory();
    Device::graphicsMemory = Device::memory / 2;
    if (Device::memory >= StrongMemory) {
        Device::processors = StrongProcessors;
        Device::shaderLevel = StrongShaderLevel;
        Device::computeShaders = true;
    }
    Device::CurrentNetwork = [] { return Network(PageNetwork()); };
    Device::Vibrate = PageVibrate;
    FirebaseAnalyticsProvider::CreateBackend = [] { return nullptr; };
    PageTakeRest();
    SetUpGame(App::FindAssets());
    if (PageIsTested()) SetLogListener(nullptr);          // test.py reads the log, which players' devices don't get
    StartGame();
    last = Now();
}
