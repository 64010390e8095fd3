#include "tests/playtest/values.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include "engine/platform/screen.h"
#include "engine/scene/object.h"
#include "engine/text/worldtext.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/DebugModifier.h"
#include "game/core/IPlayerController.h"
#include "game/core/LocalizationManager.h"
#include "game/core/PoolManager.h"
#include "game/core/SettingsManager.h"
#include "game/core/SoundManager.h"
#include "game/profile/PlayerData.h"
#include "game/ui/UIManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/UpgradeManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pet/PetController.h"
#include "game/powerups/PowerUpManager.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIScreen.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <malloc.h>

double Value::Number() const {
    if (_isWord) throw StepFailed("'" + _word + "' is not a number");
    return _number;
}

std::string Value::Text() const {
    if (_isWord) return _word;
    char text[32];
    auto [end, error] = std::to_chars(text, text + sizeof text, _number);
    return std::string(text, end);
}

std::string Unquoted(const std::string& word) { return word.starts_with('"') ? word.substr(1, word.size() - 2) : word; }

std::string Join(Words words) {
    std::string all;
    for (auto& w : words) (all += all.empty() ? "" : " ") += w;
    return all;
}

bool IsComparison(std::string_view w) { return w == "=" || w == "!=" || w == "<" || w == "<=" || w == ">" || w == ">="; }

bool Value::Holds(std::string_view comparison, const Value& other) const {
    if (comparison == "=" || comparison == "!=") {
        bool same = _isWord || other._isWord ? Text() == other.Text() : _number == other._number;
        return same == (comparison == "=");
    }
    double a = Number(), b = other.Number();
    return comparison == "<" ? a < b : comparison == "<=" ? a <= b : comparison == ">" ? a > b : a >= b;
}

namespace {
Value YesNo(bool b) { return Value(b ? "yes" : "no"); }

// A hash of the scene: the name, position and described fields of every object.
class Fingerprint {
public:
    std::string Take() {
        for (GameObject* root : RootObjects()) Add(root);
        char text[20];
        std::snprintf(text, sizeof text, "%016lx", long(_hash));
        return text;
    }
private:
    void Add(const void* bytes, size_t size) {
        for (size_t i = 0; i < size; i++) _hash = (_hash ^ static_cast<const uint8_t*>(bytes)[i]) * 0x100000001b3;
    }
    void Add(const std::string& text) { Add(text.data(), text.size()); }
    void Add(const GameObject* o) {
        Add(o->name);
        Vec3 at = o->Position();
        Add(&at, sizeof at);
        for (const Component* c : o->Components()) { Add(c->Type().name); Add(c, c->Type().fields()); }
        for (const GameObject* child : o->Children()) Add(child);
    }
    void Add(const void* record, const TypeInfo& type) {
        for (auto& f : type.fields) Add(static_cast<const char*>(record) + f.offset, *f.kind);
    }
    void Add(const void* at, const Kind& kind) {
        switch (kind.shape) {
            case Kind::Bool: case Kind::Int: case Kind::Long: case Kind::Float: case Kind::Double: case Kind::Enum: return Add(at, kind.size);
            case Kind::Text: return Add(*static_cast<const std::string*>(at));
            case Kind::Custom: return Add(kind.print(at));
            case Kind::Record: return Add(at, kind.record());
            case Kind::Reference: { bool there = kind.target(at); return Add(&there, 1); }
            case Kind::List: case Kind::Maybe: break;
        }
        int count = -1;
        auto* first = static_cast<const char*>(kind.resize(const_cast<void*>(at), count));
        for (int i = 0; i < count; i++) Add(first + size_t(i) * kind.item->size, *kind.item);
    }
    uint64_t _hash = 0xcbf29ce484222325;
};

// Short names for values that scripts use often.
GameplayManager& Run() {
    if (auto* run = GameplayManager::Instance.get()) return *run;
    throw StepFailed("there is no run");
}
CurrencyManager& Wallet() {
    if (PlayerManager::Instance) return PlayerManager::Instance->Currency();
    throw StepFailed("there is no profile");
}
Value TopScreen() {                                       // ignores notifications and the bar above the menus
    std::string id = "none";
    if (!UIManager::Instance) return Value(id);
    ForEachInChildren<UIScreen>(*UIManager::Instance->gameObject, [&](UIScreen& s) {
        auto* screen = &s;
        if (screen->IsVisible() && screen->Id != ScreenNames::TopBar && screen->gameObject->Parent()->name != "notificationGroup") id = screen->Id;
    });
    return Value(id);
}
bool HasWords(const std::string& text, const std::string& words) {
    auto isLetter = [&](size_t i) { return i < text.size() && (std::isalpha(static_cast<unsigned char>(text[i])) || (text[i] & 0x80)); };
    for (size_t at = text.find(words); at != text.npos; at = text.find(words, at + 1))
        if (!isLetter(at - 1) && !isLetter(at + words.size())) return true;
    return false;
}
std::vector<std::string> EnglishWords() {                 // parts of English texts, in capitals, which the current language writes otherwise
    auto& texts = *LocalizationManager::Instance->database;
    std::vector<std::string> all;
    for (auto& entry : texts.entries) {
        const std::string english = ToUpper(entry.GetText(SystemLanguage::English)), own = ToUpper(entry.GetText(texts.CurrentLanguage()));
        for (size_t from = 0; from < english.size();) {   // between the arguments
            const size_t end = std::min(english.find('{', from), english.size());
            const std::string words(Trim(std::string_view(english).substr(from, end - from)));
            if (words.size() > 2 && !HasWords(own, words)) all.push_back(words);
            from = std::min(english.find('}', end), english.size() - 1) + 1;
        }
    }
    return all;
}
Value Untranslated() {                                    // a visible text that isn't in the current language
    const std::vector<std::string> english = EnglishWords();
    std::string found = "none";
    auto check = [&](const std::string& shown, const std::string& key) {
        const std::string text = ToUpper(shown);
        if (!shown.empty() && (shown == key || std::ranges::any_of(english, [&](auto& words) { return HasWords(text, words); }))) found = shown;
    };
    for (Text* text : FindAll<Text>()) check(text->Shown(), text->key);
    for (WorldText* text : FindAll<WorldText>()) check(text->Shown(), text->key);
    return Value(found);
}
// The last graphic that covers the whole screen and some button, for instance a dark background that wasn't removed.
class CoverFinder final : public CanvasWalk {
public:
    std::string found = "none";
private:
    void Visit(const RectTransform& rect, Graphic& graphic, const State& state) override {
        if (graphic.GetComponent<Button>()) _overButtons = true;
        const Rect area = rect.ScreenArea(rect.LocalRect());
        const bool covers = area.width >= float(Screen::width) && area.height >= float(Screen::height) && state.alpha * graphic.tint.a * graphic.color.a > 0.05f;
        if (_overButtons && covers) found = rect.gameObject->name;
    }
    bool _overButtons = false;
};
Value Cover() {
    CoverFinder finder;
    for (Canvas* c : Canvas::All()) if (c->mode != CanvasMode::World) finder.Run(c->gameObject);
    return finder.found;
}
Value PriceOfNextLevel() {
    auto& levels = GameManager::Instance->contentCatalog->levelList->levels;
    for (size_t i = 0; i < levels.size(); i++) if (!PlayerManager::Instance->IsLevelUnlocked(int(i))) return levels[i]->Cost();
    throw StepFailed("every level is unlocked");
}
int CountObjects(const GameObject& o) {
    int all = 1;
    for (const GameObject* child : o.Children()) all += CountObjects(*child);
    return all;
}
Value PieceOfRoad() {                                      // the segment that the player is on
    auto& road = *Run().levelGenerator;
    auto* player = Run().GetPlayer();
    auto* piece = player ? road.GetSegmentForPosition(player->SceneObject()->Position()) : nullptr;
    return Value(piece ? road.GetPrefabName(piece->gameObject) : "none");
}
Value PowerUpsNow() {                                     // the active ones: shield-power+magnet
    std::string all;
    for (auto& active : Run().PowerUps().GetActivePowerUps()) (all += all.empty() ? "" : "+") += active.powerUp->name;
    return Value(all.empty() ? "none" : all);
}
Value PowerUpLeft() {                                     // seconds left of the first one
    auto& active = Run().PowerUps().GetActivePowerUps();
    return active.empty() ? 0 : active[0].timer;
}
Value ChangedRules() {                                    // more_coins+no_dash
    std::string all;
    for (auto* rule : GameplayModifierManager::Instance->ActiveModifiers()) (all += all.empty() ? "" : "+") += rule->id;
    return Value(all.empty() ? "none" : all);
}
Value OwnedPlaceables() {                                 // bridge-3+teleport-1
    std::string all;
    for (auto& [id, count] : PlaceableInventory::OfPlayer->GetAll()) all += (all.empty() ? "" : "+") + id + "-" + std::to_string(count);
    return Value(all.empty() ? "none" : all);
}
Value Upgrades() {                                        // ai_core-2+extra_lives-1
    std::string all;
    for (auto& [id, level] : UpgradeManager::Instance->GetAllLevels()) if (level > 0) all += (all.empty() ? "" : "+") + id + "-" + std::to_string(level);
    return Value(all.empty() ? "none" : all);
}
Value PaidForPets() {                                      // coins paid for eggs, hatching and evolutions
    auto& player = *PlayerManager::Instance;
    int paid = 0;
    for (PetData* pet : GameManager::Content().Pets()) {
        if (player.IsUnlocked(pet)) paid += 2 * pet->Tier().hatchPrice;
        else if (player.PetProgress().GetEgg(pet->egg->eggId)) paid += pet->Tier().hatchPrice;
        for (int stage = player.PetProgress().GetStage(pet->petName); stage > 0; stage--) paid += pet->Tier().GetEvolutionPrice(stage);
    }
    return Value(paid);
}
Value HeldCards() {                                       // coin_printer+rocket
    std::string all;
    for (auto& id : PlayerManager::Instance->Exploits().GetInventoryIds()) (all += all.empty() ? "" : "+") += id;
    return Value(all.empty() ? "none" : all);
}
const ModeStatsEntry& LevelStats() { return PlayerManager::Instance->GetOrCreateModeStats(GameMode::LevelRun); }
Value PlaceablesLeft() {                                  // the number of all kinds together
    int sum = 0;
    for (auto& [id, count] : PlaceableInventory::OfPlayer->GetAll()) sum += count;
    return sum;
}
const std::map<std::string, Value (*)(), std::less<>> ShortNames = {
    {"screen", TopScreen},
    {"cover", Cover},
    {"pace", [] { return Value(Time::timeScale); }},      // time scale: 1, unless something slows time down
    {"music", [] { return YesNo(SoundManager::Instance->musicSource->IsPlaying()); }},
    {"defeats", [] { return Value(int(std::ranges::count_if(FindAll<AudioSource>(), [](auto* s) { return s->IsPlaying() && s->clip->name == "game-over"; }))); }},   // playing now
    {"state", [] { return Value(GameplayManager::Instance ? EnumName(GameplayManager::Instance->State) : "none"); }},
    {"score", [] { return Value(Run().Score); }},
    {"distance", [] { return Value(Run().scrollService->Distance()); }},   // of the whole run
    {"enemies", [] { auto& all = FindComponentType("ConfiguredEnemy")->live; return Value(int(std::count_if(all.begin(), all.end(), [](auto* c) { return c; }))); }},   // alive
    {"lives", [] { return Value(Run().Lives); }},
    {"placeables.left", PlaceablesLeft},
    {"segment", PieceOfRoad},
    {"powerups", PowerUpsNow},
    {"powerups.left", PowerUpLeft},
    {"rules", ChangedRules},
    {"placeables", OwnedPlaceables},
    {"upgrades", Upgrades},
    {"cards", HeldCards},
    {"character", [] { return Value(PlayerManager::Instance->SelectedCharacter()); }},
    {"skin", [] { return Value(PlayerManager::Instance->SelectedCharacterSkin()->SkinName()); }},
    {"pet", [] { auto& p = *PlayerManager::Instance; return Value(p.HasActiveEgg() ? p.SelectedEggId() : p.SelectedPet()); }},   // or the egg
    {"pets.paid", PaidForPets},
    {"pet.stage", [] { return Value(PlayerManager::Instance->PetProgress().GetStage(PlayerManager::Instance->SelectedPet())); }},
    {"pet.xp", [] { return Value(PlayerManager::Instance->PetProgress().GetXP(PlayerManager::Instance->SelectedPet())); }},
    {"egg.metres", [] { auto& p = *PlayerManager::Instance; auto* egg = p.PetProgress().GetEgg(p.SelectedEggId()); return Value(egg ? egg->progress : 0); }},
    {"pet.charge", [] { return Value(PetController::Instance ? PetController::Instance->GetChargeNormalized() : -1); }},   // -1: no pet in the run
    {"coins", [] { return Value(Run().SessionBaseCoins()); }},             // of the whole run
    {"wallet.coin", [] { return Value(Wallet().Coins()); }},
    {"wallet.gem", [] { return Value(Wallet().Gems()); }},
    {"level", [] { return Value(PlayerManager::Instance->SelectedLevel()); }},   // the selected one, from 0
    {"level.price", PriceOfNextLevel},
    {"stars", [] { return Value(PlayerManager::Instance->GetTotalStars()); }},
    {"record", [] { return Value(PlayerManager::Instance->GetOrCreateModeStats(GameMode::Endless).bestDistance); }},
    {"stats.runs", [] { return Value(LevelStats().totalRuns); }},
    {"stats.wins", [] { return Value(LevelStats().totalWins); }},
    {"stats.coins", [] { return Value(LevelStats().totalCoinsEarned); }},
    {"time", [] { return Value(Time::realtime); }},       // seconds since the start, at the simulated clock
    {"date", [] { return Value(Format("{0:yyyy-MM-dd}", Time::UtcDate())); }},
    {"language", [] { return Value(EnumName(LocalizationManager::Instance->GetLanguage())); }},
    {"paintings", [] { return Value(int(Graphics::worlds)); }},   // how often the world was painted for a picture. One that stands still is kept
    {"untranslated", Untranslated},
    {"vibration", [] { return YesNo(SettingsManager::Vibration()); }},
    {"memory", [] { auto heap = mallinfo2(); return Value(double(heap.uordblks + heap.hblkhd) / (1 << 20)); }},   // in MB
    {"objects", [] { int all = 0; for (GameObject* root : RootObjects()) all += CountObjects(*root); return Value(all); }},   // also inactive ones
    {"pooled", [] { return Value(PoolManager::Instance->GetStats().TotalInUse); }},   // in use
    {"fingerprint", [] { return Value(Fingerprint().Take()); }},
};

// Reads "name.field.field", through components, objects and records. A list gives its length.
class Path {
public:
    Path(std::string_view whole) : _whole(whole), _rest(whole) {}

    Value Read() {
        std::string_view first = Next();
        if (first == "DebugModifier") return Of(&DebugModifier::Instance(), TypeInfoOf<DebugModifier>());   // an override that is set reads as 1
        if (const ComponentType* type = FindComponentType(first)) {
            for (Component* c : type->live) if (c) return Of(c);
            Fail("there is no living " + std::string(first));
        }
        if (GameObject* o = FindObject(first)) return Of(o);
        Fail("there is no component type and no active object '" + std::string(first) + "'");
    }

private:
    std::string_view Next() {
        size_t dot = _rest.find('.');
        std::string_view word = _rest.substr(0, dot);
        _rest = dot == _rest.npos ? "" : _rest.substr(dot + 1);
        return word;
    }
    [[noreturn]] void Fail(const std::string& why) const { throw StepFailed(std::string(_whole) + ": " + why); }

    Value Of(Thing* thing) {
        if (!thing && !_rest.empty()) Fail("nothing is there to look into");   // or a missing text would count as one
        if (!thing) return Value("none");
        if (_rest.empty()) return Value(TypeName(typeid(*thing).name()));
        auto* component = dynamic_cast<Component*>(thing);
        if (component && component->Type().fields().Find(_rest.substr(0, _rest.find('.')))) return Of(component, component->Type().fields());
        auto* object = component ? component->gameObject : dynamic_cast<GameObject*>(thing);
        if (!object) Fail("a " + TypeName(typeid(*thing).name()) + " can't be looked into");
        std::string_view word = Next();
        if (word == "position") { Vec3 p = object->Position(); return Axis({&p.x, 3}); }
        if (word == "rotation") return object->Rotation().AngleZ();
        if (word == "active") return YesNo(object->ActiveInHierarchy());
        if (word == "name") return object->name;
        if (word == "tag") return object->tag;
        if (word == "enabled" && component) return YesNo(component->Enabled());
        for (Component* c : object->Components()) if (c->Type().name == word) return Of(c);
        if (GameObject* child = object->FindChild(word)) return Of(child);
        Fail("there is no '" + std::string(word) + "' in " + object->name + (component ? "; a field is found once Describe names it" : ""));
    }

    Value Of(const void* record, const TypeInfo& type) {
        std::string_view word = Next();
        const Field* f = type.Find(word);
        if (!f) Fail(type.name + " describes no '" + std::string(word) + "'");
        return Of(static_cast<const char*>(record) + f->offset, *f->kind);
    }

    Value Of(const void* at, const Kind& kind) {
        switch (kind.shape) {
            case Kind::Bool: return YesNo(*static_cast<const bool*>(at));
            case Kind::Int: return *static_cast<const int*>(at);
            case Kind::Long: return double(*static_cast<const int64_t*>(at));
            case Kind::Float: return *static_cast<const float*>(at);
            case Kind::Double: return *static_cast<const double*>(at);
            case Kind::Text: return *static_cast<const std::string*>(at);
            case Kind::Enum: return EnumName(kind.names, *static_cast<const int*>(at));
            case Kind::Reference: return Of(kind.target(at));
            case Kind::Record: return Of(at, kind.record());
            case Kind::List: case Kind::Maybe: { int count = -1; kind.resize(const_cast<void*>(at), count); return count; }
            case Kind::Custom: break;
        }
        if (&kind == KindOf(Is<Vec2>())) return Axis({static_cast<const float*>(at), 2});
        if (&kind == KindOf(Is<Vec3>())) return Axis({static_cast<const float*>(at), 3});
        return kind.print(at);
    }

    Value Axis(std::span<const float> vector) {
        std::string_view axis = Next();
        if (axis.size() != 1 || axis[0] < 'x' || size_t(axis[0] - 'x') >= vector.size()) Fail("x, y or z is expected after a place");
        return vector[size_t(axis[0] - 'x')];
    }

    std::string_view _whole, _rest;
};

Value One(const std::string& word, const Names& names) {
    double number;
    auto [stop, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (error == std::errc() && stop == word.data() + word.size()) return number;
    if (word.starts_with('"')) return Unquoted(word);
    if (auto known = names.find(word); known != names.end()) return known->second;
    if (auto known = ShortNames.find(word); known != ShortNames.end()) return known->second();
    if (word.find('.') != word.npos) return Path(word).Read();
    return word;
}
}

std::string ShortNamesOfValues() {
    std::string all = "errors";
    for (auto& [name, read] : ShortNames) all += ", " + name;
    return all;
}

Value Evaluate(Words words, const Names& names) {
    if (words.empty()) throw StepFailed("a value is missing");
    Value sum = One(words[0], names);
    for (size_t i = 1; i < words.size(); i += 2) {
        if ((words[i] != "+" && words[i] != "-") || i + 1 == words.size()) throw StepFailed("'" + words[i] + "' is not understood after a value");
        double next = One(words[i + 1], names).Number();
        sum = sum.Number() + (words[i] == "+" ? next : -next);
    }
    return sum;
}
