// Objects, components, handles and the order of their hooks.
#include "engine/frame.h"
#include "engine/scene/answer.h"
#include "engine/scene/assets.h"
#include "engine/scene/world.h"
#include "engine/base/event.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "tests/log.h"
#include "tests/test.h"
#include <thread>

namespace {
std::string story;

struct Teller : Component {
    std::string word = "?";
    int steps = 0;
    Ref<Teller> friendly;
    void Awake() override { story += word + ":awake "; }
    void OnEnable() override { story += word + ":enable "; }
    void Start() override { story += word + ":start "; }
    void FixedUpdate() override { if (steps == 0) story += word + ":step "; steps++; }
    void Update() override { if (steps == 0) story += word + ":step "; steps++; }
    void OnDisable() override { story += word + ":disable "; }
    void OnDestroy() override { story += word + (friendly ? ":destroy+friend " : ":destroy "); }
    void Describe(Fields& f) { FIELDS(word, friendly); SHOW(steps); }
};
COMPONENT(Teller)

struct Silent : Component { int number = 0; void Describe(Fields& f) { FIELDS(number); } };
COMPONENT(Silent)

struct Neighbour : Component { Ref<Silent> silent; void Describe(Fields& f) { FIELDS(silent); } };
COMPONENT(Neighbour)

struct Broken : Component {
    Ref<Silent> missing;
    int calls = 0;
    void Update() override { calls++; missing->number++; }
};
COMPONENT(Broken)

struct Elder : Component { void OnChildrenChanged() override { throw std::runtime_error("an elder fails on purpose"); } };
COMPONENT(Elder)

struct Recorder : Component {                             // records the steps of a frame
    std::string log;
    void Start() override { log += "start "; }
    void FixedUpdate() override { log += "step "; }
    void OnTriggerStay(Collider&) override { log += "contact "; }
    void Update() override { log += "frame "; }
    void LateUpdate() override { log += "late "; }
    Routine EachFrame() { for (;;) { co_await NextFrame(); log += "routine "; } }
    Routine EachStep() { for (;;) { co_await NextFixedStep(); log += "after-step "; } }
};
COMPONENT(Recorder)

struct Listener : Thing {
    int heard = 0;
    Event<int>* joins = nullptr;
    void Hear(int n) { heard += n; }
    void Join(int) { joins->Add(this, &Listener::Hear); }
    void HearAndFail(int) { throw std::runtime_error("listener fails on purpose"); }
};

struct Undertaker : Component {
    Ref<GameObject> victim;
    void OnDestroy() override { story += "undertaker "; if (victim) Destroy(victim.get()); }
};
COMPONENT(Undertaker)

struct Founder : Component {                              // adds a component to its object in Awake
    void Awake() override { gameObject->GetOrAddComponent<Silent>(); story += "founded "; }
    void OnEnable() override { story += "enabled "; }
};
COMPONENT(Founder)

struct Baker : Component {
    Ref<Template> recipe;
    void Describe(Fields& f) { FIELDS(recipe); }
};
COMPONENT(Baker)

struct Clinger : Component {                              // tries to stay enabled when it is destroyed
    void OnEnable() override { story += "enable "; }
    void OnDestroy() override {
        SetEnabled(false);
        SetEnabled(true);
        gameObject->GetOrAddComponent<Recorder>();
        (new GameObject("grave", gameObject))->AddComponent<Recorder>();
        (new GameObject("heir"))->AddComponent<Recorder>();
    }
};
COMPONENT(Clinger)

struct Phoenix : Component { void OnDestroy() override { (new GameObject("phoenix"))->AddComponent<Phoenix>(); } };
COMPONENT(Phoenix)

struct Meddler : Component {                              // calls each function only once
    std::function<void()> onChildrenChanged, onDisable;
    void OnChildrenChanged() override { if (auto meddle = std::exchange(onChildrenChanged, nullptr)) meddle(); }
    void OnDisable() override { if (auto meddle = std::exchange(onDisable, nullptr)) meddle(); }
};
COMPONENT(Meddler)

std::string TreeOf(std::span<GameObject* const> family) {
    std::string out;
    for (GameObject* o : family) out += o->name + (o->Children().empty() ? " " : "( " + TreeOf(o->Children()) + ") ");
    return out;
}

struct Worker : Component {
    RoutineHandle handle;
    std::string log;
    Routine Inner() { log += "i1 "; co_await NextFrame(); log += "i2 "; }
    Routine Outer() {
        log += "o1 ";
        co_await Inner();
        log += "o2 ";
        co_await Seconds(0.1f);
        log += "o3 ";
        bool open = false;
        auto condition = [&] { open = !open; return !open; };
        co_await Until(condition);
        log += "o4 ";
        StopRoutine(handle);
        log += "still here ";
        co_await NextFrame();
        log += "never ";
    }
    Routine Ask(Answer<std::string> answer, float seconds) {
        co_await answer.Within(seconds);
        log += (answer.Arrived() ? *answer : "silence") + " ";
    }
    Answer<std::string> pending;
    Routine AskPending(float seconds) { co_await pending.Within(seconds); log += "no more "; }
    Routine Wait(bool real) {
        if (real) co_await RealSeconds(0.1f); else co_await Seconds(0.1f);
        log += real ? "real " : "game ";
    }
    struct Local { std::string& log; std::string word; ~Local() { log += word + " "; } };
    std::string farewell = "gone";                        // read by a local that ends with the routine
    Routine Visit(std::string& diary) {
        Local local{diary, "left"};
        co_await NextFrame();
        diary += farewell;
        for (;;) co_await NextFrame();
    }
    Routine VisitOther(Worker* other, std::string& diary) { co_await other->Visit(diary); log += "alone "; }
    Routine Doubt() {
        auto doubtful = []() -> bool { throw std::runtime_error("the condition fails on purpose"); };
        try { co_await Until(doubtful); } catch (const std::exception&) { log += "caught "; }
    }
    Routine Failing() { co_await NextFrame(); throw std::runtime_error("routine fails on purpose"); }
    Routine Guarding() {
        try { co_await Failing(); } catch (const std::exception&) { log += "caught "; }
    }
};
COMPONENT(Worker)
}

TEST("creation hooks run inside the call that creates the object, and Start comes before its first step") {
    story.clear();
    auto* o = new GameObject("a");
    auto* t = o->AddComponent<Teller>();
    CHECK_EQUAL(story, "?:awake ?:enable ");
    RunFrame(0.03);
    CHECK_EQUAL(story, "?:awake ?:enable ?:start ?:step ");
    Ref<Teller> ref = t;
    Ref<GameObject> object = o;
    Destroy(o);
    CHECK(!ref);
    CHECK(!object);
    CHECK(!FindObject("a"));
    CHECK_EQUAL(story, "?:awake ?:enable ?:start ?:step ");
    RunFrame(0.01);
    CHECK_EQUAL(story, "?:awake ?:enable ?:start ?:step ?:disable ?:destroy ");
}

TEST("in its last hooks a destroyed object still reaches its own parts, but no other code reaches it") {
    auto* o = new GameObject("dying");
    auto* part = (new GameObject("part", o))->AddComponent<Teller>();
    auto* outside = (new GameObject("outside"))->AddComponent<Teller>();
    auto* main = o->AddComponent<Teller>();
    main->word = "main"; main->friendly = part;
    part->word = "part";
    outside->word = "outside"; outside->friendly = part;
    story.clear();
    Destroy(o);
    Destroy(outside->gameObject);
    World::FreeDestroyed();
    CHECK_EQUAL(story, "main:disable part:disable outside:disable main:destroy+friend part:destroy outside:destroy ");
}

TEST("last hooks can't destroy again what is destroyed with their object") {
    auto* scene = new GameObject("scene");
    auto* teller = (new GameObject("part", scene))->AddComponent<Teller>();
    teller->word = "part";
    scene->AddComponent<Undertaker>()->victim = scene;
    (new GameObject("other part", scene))->AddComponent<Undertaker>()->victim = teller->gameObject;
    story.clear();
    Destroy(scene);
    World::FreeDestroyed();
    CHECK_EQUAL(story, "part:disable undertaker part:destroy undertaker ");
}

TEST("a component is enabled only after its Awake has ended, whatever it adds in it") {
    Assets::LoadText("t-founder { Founder { } Teller { word: sibling } }", "founder.txt");
    story.clear();
    Instantiate(Assets::Find<Template>("t-founder"));
    CHECK_EQUAL(story, "founded sibling:awake enabled sibling:enable ");
}

TEST("a destroyed component is never enabled again, nor one that last hooks add to its object") {
    auto* o = new GameObject("dying");
    o->AddComponent<Clinger>();
    story.clear();
    Destroy(o);
    RunFrame(0.02);
    RunFrame(0.02);
    CHECK_EQUAL(story, "");
    CHECK(FindObject("heir") && !FindObject("grave"));
    CHECK_EQUAL(int(ComponentTypeOf<Recorder>().live.size()), 1);
}

TEST("OnChildrenChanged may destroy and move all children") {
    using Meddle = void (*)(GameObject* from, GameObject* to, GameObject* child);
    const std::pair<Meddle, const char*> cases[] = {
        {[](auto*, auto*, auto* child) { Destroy(child); }, "from to "},
        {[](auto*, auto* to, auto*) { Destroy(to); }, "from "},
        {[](auto*, auto* to, auto* child) { to->SetParent(child); }, "from to( child ) "},
        {[](auto* from, auto*, auto* child) { child->SetParent(from); }, "from( child ) to "},
    };
    for (auto& [meddle, expected] : cases) {
        auto *from = new GameObject("from"), *to = new GameObject("to"), *child = new GameObject("child", from);
        from->AddComponent<Meddler>()->onChildrenChanged = [=, meddle = meddle] { meddle(from, to, child); };
        child->SetParent(to);
        World::FreeDestroyed();
        CHECK_EQUAL(TreeOf(RootObjects()), expected);
        World::Clear();
    }
}

TEST("destroyed children keep their order, so that each gets its last hooks") {
    auto* parent = new GameObject("parent");
    auto* first = (new GameObject("first", parent))->AddComponent<Meddler>();
    auto* second = (new GameObject("second", parent))->AddComponent<Teller>();
    first->onDisable = [=] { second->gameObject->SetSiblingIndex(0); };
    story.clear();
    Destroy(parent);
    World::FreeDestroyed();
    CHECK_EQUAL(story, "?:disable ?:destroy ");
}

TEST("all children can be destroyed at once, and a lookup that finds nothing is an empty reference") {
    auto* parent = new GameObject("parent");
    for (int i = 0; i < 5; i++) new GameObject("child", parent);
    auto* kept = new GameObject("kept");
    kept->SetParent(parent);
    DestroyChildren(parent);
    new GameObject("late", parent);
    CHECK(parent->Children().size() == 1 && parent->Children()[0]->name == "late");
    std::string fault;
    try { parent->GetComponent<Silent>()->number++; } catch (const EmptyRef& e) { fault = e.what(); }
    CHECK_EQUAL(fault, "a call through an empty reference to Silent");
}

TEST("an inactive object gets no hooks until it is activated") {
    auto* parent = new GameObject("parent");
    parent->SetActive(false);
    story.clear();
    (new GameObject("child", parent))->AddComponent<Teller>();
    CHECK_EQUAL(story, "");
    parent->SetActive(true);
    parent->SetActive(false);
    parent->SetActive(true);
    CHECK_EQUAL(story, "?:awake ?:enable ?:disable ?:enable ");
}

TEST("a handle to a destroyed object never refers to a new one in the same slot") {
    auto* a = new GameObject("a");
    Ref<GameObject> old = a;
    Destroy(a);
    World::FreeDestroyed();
    for (int i = 0; i < 3; i++) new GameObject("b");
    CHECK(!old);
}

TEST("giving back no memory has no effect") {
    void* block = TakeMemory(sizeof(GameObject));
    GiveMemory(nullptr, sizeof(GameObject));
    GiveMemory(block, sizeof(GameObject));
}

TEST("a broken component is reported once and never stops the others") {
    auto* broken = (new GameObject("x"))->AddComponent<Broken>();
    auto* teller = (new GameObject("y"))->AddComponent<Teller>();
    LogCatcher log;
    int before = LogErrorCount();
    for (int i = 0; i < 3; i++) RunFrame(0.02);
    CHECK_EQUAL(broken->calls, 3);
    CHECK(teller->steps > 0);
    CHECK_EQUAL(LogErrorCount() - before, 3);
    CHECK_EQUAL(log.said, "Broken: a call through an empty reference to Silent\n");
}

TEST("children are created and destroyed even if their parent's OnChildrenChanged throws") {
    LogCatcher log("on purpose");
    auto* parent = new GameObject("parent");
    parent->AddComponent<Elder>();
    auto* child = new GameObject("child", parent);
    CHECK(child->ActiveInHierarchy());
    Destroy(child, 0.01f);
    RunFrame(0.02);
    CHECK(!FindObject("child") && parent->Children().empty());
}

TEST("a delayed Destroy counts game time, and is dropped when its target is destroyed before") {
    auto *slow = new GameObject("slow"), *quick = new GameObject("quick");
    Destroy(slow, 0.1f);
    Destroy(quick, 0.1f);
    Destroy(quick);
    Time::timeScale = 0;
    for (int i = 0; i < 5; i++) RunFrame(0.05);
    CHECK(FindObject("slow") && !FindObject("quick"));
    Time::timeScale = 1;
    for (int i = 0; i < 3; i++) RunFrame(0.05);
    CHECK(!FindObject("slow"));
}

TEST("a frame has one order, and nothing gets a step before its start") {
    auto* o = new GameObject("recorder");
    o->AddComponent<BoxCollider>()->isTrigger = true;
    o->AddComponent<Body>();
    auto* other = new GameObject("other");
    other->AddComponent<BoxCollider>()->isTrigger = true;
    auto* r = o->AddComponent<Recorder>();
    r->StartRoutine(r->EachFrame());
    r->StartRoutine(r->EachStep());
    RunFrame(Time::fixedDeltaTime);
    CHECK_EQUAL(r->log, "start step after-step frame routine late ");
    r->log.clear();
    RunFrame(Time::fixedDeltaTime);
    CHECK_EQUAL(r->log, "step contact after-step frame routine late ");
}

TEST("three clocks: a long frame is cut short for the game, and a slow game is slow") {
    Time::timeScale = 0.5f;
    double game = Time::time, unscaled = Time::unscaledTime, real = Time::realtime;
    RunFrame(3);
    CHECK_NEAR(Time::realtime - real, 3, 1e-9);
    CHECK_NEAR(Time::unscaledTime - unscaled, Time::maxDeltaTime, 1e-6);
    CHECK_NEAR(Time::time - game, Time::maxDeltaTime / 2, 1e-6);
    CHECK_NEAR(Time::deltaTime, Time::maxDeltaTime / 2, 1e-6);
}

TEST("a slow phone makes two frames for each picture, and time that it hung is lost only for the game") {
    constexpr struct { double seconds; int frames; float game; } pictures[] = {{1 / 60., 1, 1 / 60.f}, {1 / 30., 1, 1 / 30.f}, {0.04, 2, 0.04f}, {0.05, 2, 0.05f}, {2, 2, 0.05f}};
    for (auto& picture : pictures) {
        const double game = Time::time, real = Time::realtime, utc = Time::utc;
        const int64_t count = Time::frameCount;
        RunPicture(picture.seconds);
        CHECK_EQUAL(Time::frameCount - count, picture.frames);
        CHECK_NEAR(Time::time - game, picture.game, 1e-6);
        CHECK_NEAR(Time::realtime - real, picture.seconds, 1e-6);
        CHECK_NEAR(Time::utc - utc, picture.seconds, 1e-5);
    }
}

TEST("the smoothed frame time is even, and stays with the true one when the frame rate or the speed of time changes") {
    double ahead = 0;
    const auto run = [&](std::initializer_list<double> lengths, double seconds) {
        float shortest = Infinity, longest = 0;
        for (double end = Time::realtime + seconds; Time::realtime < end;) for (double length : lengths) {
            RunFrame(length);
            ahead += double(Time::smoothDeltaTime) - double(Time::deltaTime);
            CHECK(std::abs(ahead) < 0.021);
            shortest = std::min(shortest, Time::smoothDeltaTime);
            longest = std::max(longest, Time::smoothDeltaTime);
        }
        return longest - shortest;
    };
    run({1 / 60.}, 1);
    CHECK(run({1 / 60.}, 1) < 1e-6f);
    run({1 / 90., 1 / 45.}, 1);
    CHECK(run({1 / 90., 1 / 45.}, 1) < 0.002f);           // frames differ by 11 ms
    for (int i = 0; i < 5; i++) {
        run({1 / 20.}, 0.5);
        Time::timeScale = 0.3f;
        run({1 / 60.}, 0.2);
        Time::timeScale = 0;
        CHECK_EQUAL(run({0.3, 1 / 60.}, 0.5), 0.f);       // a pause holds at once
        Time::timeScale = 1;
        run({1 / 60., 1 / 60., 0.4}, 0.5);
    }
}

TEST("children keep their order and can be moved in it") {
    auto* parent = new GameObject("parent");
    for (auto* name : {"a", "b", "c", "d"}) new GameObject(name, parent);
    struct { const char* name; int to; const char* order; } cases[] = {{"a", 2, "bcad"}, {"d", 0, "dbca"}, {"b", -1, "dcab"}, {"c", 99, "dabc"}, {"a", 1, "dabc"}};
    for (auto& c : cases) {
        parent->FindChild(c.name)->SetSiblingIndex(c.to);
        std::string order;
        for (GameObject* child : parent->Children()) order += child->name;
        CHECK_EQUAL(order, c.order);
    }
}

TEST("places: children follow, keep their place in the world when moved, and don't drift far out") {
    auto* a = new GameObject("a");
    auto* b = new GameObject("b", a);
    a->SetLocalPosition({10, 0});
    a->SetLocalRotation(Quat::Angle(90));
    a->SetLocalScale({2, 2, 2});
    b->SetLocalPosition({1, 0});
    CHECK_NEAR(b->Position().x, 10, 1e-4);
    CHECK_NEAR(b->Position().y, 2, 1e-4);
    b->SetParent(nullptr);
    CHECK_NEAR(b->Position().y, 2, 1e-4);
    CHECK_NEAR(b->LocalScale().x, 2, 1e-4);
    auto* far = new GameObject("far");
    auto* item = new GameObject("item", far);
    far->SetLocalPosition(-100000.125, 0, 0);
    item->SetPosition({3.3f, 0});
    CHECK_NEAR(item->Position().x, 3.3, 1e-6);
}

TEST("events: same method on same object is the same handler; destroyed ones are removed; one that throws doesn't stop the others") {
    LogCatcher log("on purpose");
    Event<int> event;
    Listener a, b;
    event.Add(&a, &Listener::Hear);
    event.Add(&a, &Listener::HearAndFail);
    event.Add(&b, &Listener::Hear);
    event.Add(&b, &Listener::Hear);
    event.Raise(1);
    CHECK_EQUAL(a.heard, 1);
    CHECK_EQUAL(b.heard, 2);
    event.Remove(&b, &Listener::Hear);
    event.Remove(&a, &Listener::HearAndFail);
    event.Raise(1);
    CHECK_EQUAL(b.heard, 3);
    Listener late;
    late.joins = &event;
    event.Add(&late, &Listener::Join);                    // a handler added during a Raise is first called by the next one
    event.Raise(1);
    CHECK_EQUAL(late.heard, 0);
    event.Remove(&late, &Listener::Join);
    event.Raise(1);
    CHECK_EQUAL(late.heard, 1);
    event.Remove(&late, &Listener::Hear);
    { Listener shortLived; event.Add(&shortLived, &Listener::Hear); }
    CHECK_EQUAL(event.Count(), 2);
    int sum = 0;
    EventToken token = event.Listen([&](int n) { sum += n; token.Reset(); });   // removes itself while it runs
    event.Raise(5);
    event.Raise(5);
    CHECK_EQUAL(sum, 5);
}

TEST("subscriptions end together, with their owner, and outlive the event") {
    Event<int> gold;
    Listener a;
    Subscriptions heard;
    {
        Event<int> silver;
        heard.Add(silver, &a, &Listener::Hear);
        heard.Add(gold, &a, &Listener::Hear);
        silver.Raise(1);
    }
    gold.Raise(1);
    CHECK_EQUAL(a.heard, 2);
    EventToken ender = gold.Listen([&](int) { heard.Clear(); });
    heard.Add(gold, &a, &Listener::Hear);
    gold.Raise(1);                                        // the handler before the ender is still called, the one after it isn't
    gold.Raise(1);
    CHECK_EQUAL(a.heard, 3);
    heard.Add(gold, &a, &Listener::Hear);
    CHECK_EQUAL(gold.Count(), 2);
    { Subscriptions brief; brief.Add(gold, &a, &Listener::Hear); }
    CHECK_EQUAL(gold.Count(), 2);
}

TEST("routines: first step at once, inner ones, waits, and stopping oneself") {
    auto* w = (new GameObject("w"))->AddComponent<Worker>();
    w->handle = w->StartRoutine(w->Outer());
    CHECK_EQUAL(w->log, "o1 i1 ");
    RunFrame(0.05);
    CHECK_EQUAL(w->log, "o1 i1 i2 o2 ");
    RunFrame(0.05);
    RunFrame(0.05);
    RunFrame(0.01);
    CHECK_EQUAL(w->log, "o1 i1 i2 o2 o3 ");
    RunFrame(0.01);
    CHECK_EQUAL(w->log, "o1 i1 i2 o2 o3 o4 still here ");
    CHECK(!w->handle);
    RunFrame(0.01);
    CHECK_EQUAL(w->log, "o1 i1 i2 o2 o3 o4 still here ");
    w->log.clear();
    w->StartRoutine(w->Guarding());
    RunFrame(0.01);
    CHECK_EQUAL(w->log, "caught ");
    w->StartRoutine(w->Outer());
    w->gameObject->SetActive(false);
    CHECK(!w->StartRoutine(w->Inner()));
    RunFrame(0.01);
    CHECK_EQUAL(Routines::Count(), 0);
}

TEST("a routine that is a method ends with its object, its locals before the object's memory; a routine that waited for it goes on") {
    auto *host = (new GameObject("host"))->AddComponent<Worker>(), *guest = (new GameObject("guest"))->AddComponent<Worker>();
    std::string diary;
    guest->StartRoutine(guest->VisitOther(host, diary));
    RunFrame(0.01);
    CHECK_EQUAL(diary, "gone");
    Destroy(host->gameObject);
    World::FreeDestroyed();
    CHECK_EQUAL(diary, "goneleft ");
    RunFrame(0.01);
    CHECK_EQUAL(guest->log, "alone ");
}

TEST("a routine can catch what its condition throws") {
    auto* w = (new GameObject("w"))->AddComponent<Worker>();
    w->StartRoutine(w->Doubt());
    RunFrame(0.01);
    CHECK_EQUAL(w->log, "caught ");
}

TEST("in a pause, routines wait for game time but not for real time; they end with their owner") {
    auto* w = (new GameObject("w"))->AddComponent<Worker>();
    w->StartRoutine(w->Wait(false));
    w->StartRoutine(w->Wait(true));
    Time::timeScale = 0;
    for (int i = 0; i < 4; i++) RunFrame(0.04);
    CHECK_EQUAL(w->log, "real ");
    CHECK_EQUAL(Routines::Count(), 1);
    Destroy(w);
    for (int i = 0; i < 2; i++) RunFrame(0.04);
    CHECK_EQUAL(Routines::Count(), 0);
}

NATIVE_TEST("answers from other threads arrive at the start of a frame, or the wait for them times out") {
    auto* w = (new GameObject("w"))->AddComponent<Worker>();
    Answer<std::string> prompt, late;
    w->StartRoutine(w->Ask(prompt, 5));
    w->StartRoutine(w->Ask(late, 0.1f));
    std::thread cloud([&] { prompt.Give("yes"); CHECK(!prompt.Give("no")); });
    cloud.join();
    CHECK(!prompt.Arrived() && w->log.empty());
    RunFrame(0.05);
    CHECK_EQUAL(w->log, "yes ");
    RunFrame(0.06);
    CHECK_EQUAL(w->log, "yes silence ");
    late.Give("too late");
    RunFrame(0.05);
    CHECK(late.Arrived() && w->log == "yes silence ");
    w->StartRoutine(w->AskPending(0.1f));
    w->pending = {};                                      // replaced: the routine still waits for the first
    RunFrame(0.05);
    CHECK_EQUAL(w->log, "yes silence ");
    RunFrame(0.06);
    CHECK_EQUAL(w->log, "yes silence no more ");

    w->log.clear();
    for (float over : {0.f, -100.f, std::nanf("")}) w->StartRoutine(w->Ask({}, over));
    RunFrame(0.05);
    CHECK_EQUAL(w->log, "silence silence silence ");
}

NATIVE_TEST("answers call back in order while the owner exists, and time out") {
    auto owner = std::make_unique<Listener>();
    Listener other;
    Answer<int> first, second, never;
    first.Then(owner.get(), [&](int n) { other.Hear(n); });
    second.Then(&other, &Listener::Hear);
    never.Then(&other, &Listener::Hear);
    never.GiveAfter(0.1f, 100);
    std::thread([&] { second.Give(1); RunOnMainThread([&] { CHECK_EQUAL(other.heard, 1); }); first.Give(10); }).join();
    owner.reset();
    RunFrame(0.05);
    CHECK_EQUAL(other.heard, 1);
    for (int i = 0; i < 4; i++) RunFrame(0.05);
    CHECK(other.heard == 101 && !never.Give(7));
    first.Then(&other, &Listener::Hear);                  // has arrived already
    CHECK_EQUAL(other.heard, 111);
}

TEST("cancelling also cancels what is linked to it, but not the other way round") {
    Cancellation whole, part = whole.Linked(), detail = part.Linked();
    part.Cancel();
    CHECK(detail.Cancelled() && !whole.Cancelled());
    Cancellation later = whole.Linked();
    whole.Cancel();
    CHECK(later.Cancelled());
}

TEST("templates: changes to others, inner references re-aimed in every copy, empty ones wired by name") {
    Assets::LoadText(R"(
        t-base { Teller { word: base } @friendly { position: [1 2] Teller { word: inner } } }
        t-derived: t-base { tag: Special  Teller.word: derived  @friendly.position: [5 6] }
        t-bad { Telller { word: x }  Silent { numbr: 3, number: many } @fine { Silent { number: 4 } } }
        t-pair { Neighbour  Silent { number: 5 } }
    )", "test.txt");
    auto t = Assets::Find<Template>("t-derived");
    CHECK(t && t->Get<Teller>()->word == "derived");
    auto *a = Instantiate(t), *b = Instantiate(t, {100, 0});
    auto* inner = a->GetComponent<Teller>()->friendly.get();
    CHECK(inner && inner->word == "inner" && inner->gameObject->Parent() == a);
    CHECK(b->GetComponent<Teller>()->friendly->gameObject->Parent() == b);
    CHECK_NEAR(b->FindChild("friendly")->Position().x, 105, 1e-5);
    CHECK_EQUAL(a->tag, "Special");
    CHECK_EQUAL(Instantiate(Assets::Find<Template>("t-pair"))->GetComponent<Neighbour>()->silent->number, 5);

    LogCatcher log;
    auto* bad = Instantiate(Assets::Find<Template>("t-bad"));
    CHECK_EQUAL(log.said, "test.txt:4: there is no component 'Telller'; did you mean 'Teller'?\n"
                          "test.txt:4: Silent has no field 'numbr'; did you mean 'number'?\n"
                          "test.txt:4: a number is expected, not 'many'\n");
    CHECK_EQUAL(bad->FindChild("fine")->GetComponent<Silent>()->number, 4);
}

TEST("templates with unknown names, made from themselves or defined twice are reported, and the rest loads") {
    LogCatcher log;
    Assets::LoadText(R"(
        t-lost: t-nobody { tag: Lost }
        t-round: t-round { tag: Round }
        t-twice { tag: One }
        t-twice { tag: Two }
        t-odd { layer: Nowhere  colour: red  scale: 2  rotation: 90  @inner { active: no  scale: [3 4] } }
    )", "errors.txt");
    CHECK_EQUAL(log.said, "errors.txt:5: 't-twice' stands already at errors.txt:4\n");
    log.said.clear();
    for (auto [name, tag] : {std::pair("t-lost", "Lost"), {"t-round", "Round"}, {"t-twice", "One"}})
        CHECK_EQUAL(Assets::Find<Template>(name)->Prototype()->tag, tag);
    CHECK(log.said.starts_with("errors.txt:2: there is nothing named 't-nobody'"));
    CHECK(log.said.ends_with("errors.txt:3: 't-round' is made from itself\n"));
    log.said.clear();
    auto* odd = Instantiate(Assets::Find<Template>("t-odd"));
    CHECK_EQUAL(log.said, "errors.txt:6: there is no layer 'Nowhere'\n"
                          "errors.txt:6: an object has no 'colour'; it has tag, layer, active, position, rotation, scale\n");
    CHECK_NEAR(odd->FindChild("inner")->World().Point({1, 0}).y, 6, 1e-5);   // rotated, and scaled by 2 times 3
    CHECK(!odd->FindChild("inner")->ActiveSelf() && odd->FindChild("inner")->LocalScale() == Vec3(3, 4, 1));
}

TEST("a scene that loads in the background becomes active once it is ready and allowed to") {
    std::string text = "scene-near { @near { } }  scene-far { @far { Silent { number: 5 } } ";
    for (int i = 0; i < 20; i++) text += "@p" + std::to_string(i) + " { Baker { recipe: loaf-" + std::to_string(i) + " } } ";
    text += "} ";
    for (int i = 0; i < 20; i++) text += "loaf-" + std::to_string(i) + " { Silent { number: 1 } } ";
    Assets::LoadText(text, "far.txt");
    World::LoadScene("scene-near");
    RunFrame(0.01);
    auto load = World::LoadSceneInBackground("scene-far");
    load->mayActivate = false;
    RunFrame(0.01);
    CHECK(load->Progress() > 0 && load->Progress() < SceneLoad::Ready);
    for (int i = 0; i < 10; i++) RunFrame(0.01);
    CHECK(load->Progress() == SceneLoad::Ready);
    CHECK(!load->Done());
    CHECK(FindObject("near"));
    load->mayActivate = true;
    RunFrame(0.01);
    CHECK(load->Done());
    CHECK_EQUAL(World::SceneName(), "scene-far");
    CHECK(FindObject("far"));
    CHECK(!FindObject("near"));

    for (int loaves = 0; loaves < 12; loaves++) {         // whatever is missing, it gets ready
        std::string number = std::to_string(loaves), parts, recipes;
        for (int i = 0; i < loaves; i++) {
            std::string loaf = "loaf-" + std::to_string(i) + "-of-" + number;
            parts += "@p" + std::to_string(i) + " { Baker { recipe: " + loaf + " } } ";
            recipes += loaf + " { } ";
        }
        Assets::LoadText("scene-" + number + " { " + parts + "} " + recipes, "loaves.txt");
        load = World::LoadSceneInBackground("scene-" + number);
        for (int i = 0; i < 3; i++) RunFrame(0.01);
        CHECK_EQUAL(load->Done() ? "done" : number, "done");
    }
    Assets::LoadText("no-scene: PhysicsMaterial { friction: 0.1 }", "material.txt");
    LogCatcher log;
    CHECK(!World::LoadSceneInBackground("scene-nowhere") && !World::LoadSceneInBackground("no-scene"));
}

TEST("a replaced scene is destroyed before the new one is created") {
    Assets::LoadText("scene-a { @one { Teller { word: a } } }  scene-b { @two { Teller { word: b } } }", "scenes.txt");
    auto* keeper = new GameObject("keeper");
    keeper->surviveSceneLoads = true;
    World::LoadScene("scene-a");
    RunFrame(0.001);
    story.clear();
    World::LoadScene("scene-b");
    RunFrame(0.001);
    CHECK_EQUAL(story, "a:disable a:destroy b:awake b:enable b:start b:step ");
    CHECK(FindObject("keeper"));
    CHECK(FindObject("two"));
    CHECK(!FindObject("one"));

    FindObject("two")->AddComponent<Clinger>();           // creates an heir in its last hook, which belongs to the old scene as well
    World::LoadScene("scene-a");
    RunFrame(0.001);
    CHECK(FindObject("one") && !FindObject("heir"));
    LogCatcher log;
    FindObject("one")->AddComponent<Phoenix>();           // would create new objects for ever
    World::LoadScene("scene-b");
    RunFrame(0.001);
    CHECK(FindObject("two") && !FindObject("phoenix"));
    CHECK_EQUAL(log.said, "the scene can't end: last hooks create 'phoenix' ever anew. It goes without them\n");
    log.said.clear();
    World::LoadScene("scene-c");
    RunFrame(0.001);
    CHECK_EQUAL(log.said, "there is no scene 'scene-c'\n");
    CHECK(FindObject("two") && World::SceneName() == "scene-b");
}
