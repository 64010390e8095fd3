// Stored records and preferences.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/frame.h"
#include "engine/scene/object.h"
#include "engine/storage/storage.h"
#include "tests/log.h"
#include "tests/test.h"
#include <csignal>
#include <filesystem>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
struct Slot { std::string id; int amount = 7; void Describe(Fields& f) { FIELDS(id, amount); } };
struct Save {
    int version = 3;
    float volume = 0.5f;
    bool done = true;
    std::vector<Slot> slots;
    std::string name = "x";
    void Describe(Fields& f) { FIELDS(version, volume, done, slots, name); }
};
}

TEST("records as JSON: in order, tolerant, absent means empty or 0") {
    Save save;
    save.slots = {{"a", 1}, {"\"b\"", 2}};
    CHECK_EQUAL(ToJson(save), R"({"version":3,"volume":0.5,"done":true,"slots":[{"id":"a","amount":1},{"id":"\"b\"","amount":2}],"name":"x"})");
    Save read;
    CHECK(FromJson(read, R"({"slots":[{"id":"c","new":1},5],"version":"many","volume":1e300,"unknown":{}})"));
    CHECK_EQUAL(read.version, 0);
    CHECK_EQUAL(read.volume, 0);
    CHECK(!read.done);
    CHECK(read.name.empty());
    CHECK(read.slots.size() == 2 && read.slots[0].id == "c" && read.slots[0].amount == 0);
    CHECK(!FromJson(read, "{\"version\":") && !FromJson(read, "[1]"));
    const std::string deep = std::string(1000000, '[') + std::string(1000000, ']');
    CHECK(FromJson(read, "{\"unknown\":" + deep + ",\"version\":4}") && read.version == 4);
}

TEST("preferences are kept and written, and missing ones or those of another type give the fallback") {
    auto folder = std::filesystem::temp_directory_path() / "bitsprint-preferences-test";
    SetDataFolder(folder.string());
    Preferences::SetInt("test.count", 3);
    Preferences::SetFloat("test.volume", 0.5f);
    Preferences::SetString("test.name", "\"Bo\"");
    CHECK_EQUAL(Preferences::GetInt("test.count", 9), 3);
    CHECK_EQUAL(Preferences::GetFloat("test.volume"), 0.5f);
    CHECK_EQUAL(Preferences::GetString("test.name"), "\"Bo\"");
    CHECK_EQUAL(Preferences::GetInt("test.name", 9), 9);
    CHECK_EQUAL(Preferences::GetString("test.count", "none"), "none");
    CHECK_EQUAL(Preferences::GetInt("test.missing", 9), 9);
    Preferences::Flush();
    CHECK(ReadTextFile("preferences.json").value_or("").find("\"test.count\": 3") != std::string::npos);
    for (auto* key : {"test.count", "test.volume", "test.name"}) Preferences::Delete(key);
    CHECK(!Preferences::Has("test.count"));
    std::filesystem::remove_all(folder);
}

namespace {
struct Folder {                                           // the folder of the player's files, for one test
    explicit Folder(const std::string& name) : path(std::filesystem::temp_directory_path() / name) {
        std::filesystem::remove_all(path);
        SetDataFolder(path.string());
    }
    ~Folder() {
        SetDataFolder(before);
        std::filesystem::remove_all(path);
    }
    std::string Of(const char* name) const { return ReadWholeFile((path / name).string()).value_or("none"); }
    std::string before = DataFolder();
    std::filesystem::path path;
};

struct SavesAtTheEnd : Component {
    void OnApplicationPause(bool) override { Preferences::SetInt("test.end", 1); }
    void OnApplicationQuit() override { Preferences::SetInt("test.end", 2); }
};
}
COMPONENT(SavesAtTheEnd)

TEST("what is saved on pause or quit is written at once, as no frame may follow") {
    Folder folder("bitsprint-end-test");
    (new GameObject("o"))->AddComponent<SavesAtTheEnd>();
    PutGameAside(true);
    CHECK(folder.Of("preferences.json").find("\"test.end\": 1") != std::string::npos);
    PutGameAside(false);
    EndGame();
    CHECK(folder.Of("preferences.json").find("\"test.end\": 2") != std::string::npos);
    Preferences::Delete("test.end");
    Preferences::Flush();
}

TEST("the previous file is read instead of a damaged one, and never replaced by it") {
    LogCatcher log("it is kept as");
    Folder folder("bitsprint-damage-test");
    auto isWhole = [](const std::string& text) { return text.ends_with("."); };
    CHECK(!ReadTextFile("a.txt", isWhole));
    CHECK(WriteTextFile("a.txt", "one.") && WriteTextFile("a.txt", "two."));
    CHECK_EQUAL(ReadTextFile("a.txt", isWhole).value_or("?"), "two.");
    std::filesystem::resize_file(folder.path / "a.txt", 2);
    CHECK_EQUAL(ReadTextFile("a.txt", isWhole).value_or("?"), "one.");
    CHECK(WriteTextFile("a.txt", "three."));
    CHECK(folder.Of("a.txt") == "three." && folder.Of("a.txt.previous") == "one.");
    std::filesystem::resize_file(folder.path / "a.txt", 3);
    CHECK(ReadTextFile("a.txt", isWhole).has_value());
    CHECK(folder.Of("a.txt.damaged") == "tw" && folder.Of("a.txt.damaged-again") == "thr");
    std::filesystem::create_directory(folder.path / "b.txt");   // opens, and can't be read
    CHECK(!ReadTextFile("b.txt"));
}

NATIVE_TEST("a file that can't be read is kept aside, and its backup, too") {
    LogCatcher log("it is kept as");
    Folder folder("bitsprint-unreadable-test");
    CHECK(WriteTextFile("a.txt", "one") && WriteTextFile("a.txt", "two"));
    rlimit usual, none;
    getrlimit(RLIMIT_NOFILE, &usual);
    none = usual;
    none.rlim_cur = 0;                                    // no file can be opened
    setrlimit(RLIMIT_NOFILE, &none);
    const bool found = ReadTextFile("a.txt").has_value();
    setrlimit(RLIMIT_NOFILE, &usual);
    CHECK(!found);
    CHECK(WriteTextFile("a.txt", "new"));
    CHECK(WriteTextFile("a.txt", "newer"));
    setrlimit(RLIMIT_NOFILE, &none);                      // now those that were kept aside can't be read either
    const bool foundAgain = ReadTextFile("a.txt").has_value();
    setrlimit(RLIMIT_NOFILE, &usual);
    CHECK(!foundAgain && folder.Of("a.txt.damaged-again") == "newer");
    CHECK(folder.Of("a.txt.damaged") == "two" && folder.Of("a.txt.previous.damaged") == "one");
}

NATIVE_TEST("a full disk leaves the old file and is reported once, and the new one is written when there is room") {
    LogCatcher log("could not be saved");
    Folder folder("bitsprint-full-test");
    std::string told;
    EventToken token = OnSaveFailed.Listen([&](const std::string& name, const std::string&) { told += name + " "; });
    rlimit usual, full{1000, RLIM_INFINITY};
    getrlimit(RLIMIT_FSIZE, &usual);
    full.rlim_max = usual.rlim_max;
    auto before = std::signal(SIGXFSZ, SIG_IGN);

    CHECK(WriteTextFile("a.txt", "old"));
    setrlimit(RLIMIT_FSIZE, &full);
    const std::string large(60000, 'x');
    SaveTextFile("a.txt", large);
    CHECK(!FlushStorage() && !FlushStorage());
    CHECK(folder.Of("a.txt") == "old" && told == "a.txt ");
    CHECK(!WriteTextFile("a.txt", large + "larger"));
    CHECK(ReadTextFile("a.txt") == large);                // the text that is still to be written
    SaveTextFile("b.txt", "small");                       // has room, and doesn't wait for the next try of the large one
    RunFrame(0.01, false);
    FinishWriting();
    CHECK_EQUAL(folder.Of("b.txt"), "small");
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, before);
    for (int i = 0; i < 1000 && folder.Of("a.txt") == "old"; i++) { RunFrame(0.1, false); FinishWriting(); }
    CHECK(folder.Of("a.txt") == large);

    CHECK(!WriteTextFile("missing/a.txt", "x"));
}

NATIVE_TEST("a folder belongs to one process, until that ends") {
    Folder folder("bitsprint-lock-test");
    int ends[2];
    CHECK(pipe(ends) == 0);
    pid_t first = fork();
    if (first == 0) {
        bool got = LockDataFolder();
        if (write(ends[1], &got, sizeof got) == sizeof got) pause();
        _exit(1);
    }
    close(ends[1]);
    bool got = false;
    CHECK(read(ends[0], &got, sizeof got) == sizeof got && got);
    CHECK(!LockDataFolder());
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    close(ends[0]);
    CHECK(LockDataFolder());
    std::filesystem::remove_all(folder.path);             // stands for a folder that can't be written to
    CHECK(LockDataFolder());
}

NATIVE_TEST("a game that is killed at any moment has lost nothing that was written") {
    Folder folder("/dev/shm/bitsprint-kill-test-" + std::to_string(getpid()));       // in memory, or nearly all would be killed while waiting for the disk
    FinishWriting();                                      // a fork has no background thread, and would wait for ever
    SeededRandom dice(1);
    auto letter = [](int n) { return char('a' + n % 26); };   // each text is one letter, a million times
    for (int round = 0, written = 0; round < 20; round++) {
        int ends[2];
        CHECK(pipe(ends) == 0);
        pid_t game = fork();
        if (game == 0) {
            std::string text;
            for (int n = written + 2;; n++) {
                text.assign(1000000, letter(n));
                if (!WriteTextFile("a.txt", text) || write(ends[1], &n, sizeof n) != sizeof n) _exit(1);
            }
        }
        close(ends[1]);
        CHECK(read(ends[0], &written, sizeof written) == sizeof written);   // it has begun to write
        usleep(useconds_t(dice.Next(10000)));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        while (read(ends[0], &written, sizeof written) == sizeof written) {}
        close(ends[0]);
        std::string found = ReadTextFile("a.txt").value_or("");
        CHECK(found.size() == 1000000 && found.find_first_not_of(found[0]) == found.npos);
        CHECK(found[0] == letter(written) || found[0] == letter(written + 1));
    }
}
