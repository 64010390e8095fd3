// Stored records and preferences.
#include "engine/storage/storage.h"
#include "tests/test.h"
#include <filesystem>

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
    CHECK(read.version == 0 && read.volume == 0 && !read.done && read.name.empty());
    CHECK(read.slots.size() == 2 && read.slots[0].id == "c" && read.slots[0].amount == 0);
    CHECK(!FromJson(read, "{\"version\":") && !FromJson(read, "[1]"));
}

TEST("preferences are kept, written when asked, and fall back where there is none of that kind") {
    auto folder = std::filesystem::temp_directory_path() / "bitsprint-preferences-test";
    SetDataFolder(folder.string());
    Preferences::SetInt("test.count", 3);
    Preferences::SetFloat("test.volume", 0.5f);
    Preferences::SetString("test.name", "\"Bo\"");
    CHECK(Preferences::GetInt("test.count", 9) == 3 && Preferences::GetFloat("test.volume") == 0.5f && Preferences::GetString("test.name") == "\"Bo\"");
    CHECK(Preferences::GetInt("test.name", 9) == 9 && Preferences::GetString("test.count", "none") == "none" && Preferences::GetInt("test.missing", 9) == 9);
    Preferences::Flush();
    CHECK(!ReadTextFile("preferences.json"));             // nobody asked for it
    Preferences::Save();
    Preferences::Flush();
    CHECK(ReadTextFile("preferences.json").value_or("").find("\"test.count\": 3") != std::string::npos);
    for (auto* key : {"test.count", "test.volume", "test.name"}) Preferences::Delete(key);
    CHECK(!Preferences::Has("test.count"));
    std::filesystem::remove_all(folder);
}

TEST("a file is replaced whole, and a failed write says so") {
    auto folder = std::filesystem::temp_directory_path() / "bitsprint-storage-test";
    SetDataFolder(folder.string());
    CHECK(WriteTextFile("a.txt", "one") && WriteTextFile("a.txt", "two"));
    CHECK_EQUAL(ReadTextFile("a.txt").value_or("?"), "two");
    CHECK(!WriteTextFile("missing/a.txt", "x"));
    CHECK(!ReadTextFile("b.txt"));
    std::filesystem::remove_all(folder);
}
