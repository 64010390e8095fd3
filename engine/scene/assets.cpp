#include "engine/scene/assets.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include <algorithm>
#include <filesystem>
#include <functional>
#include <unordered_map>
#include <unordered_set>

namespace {
struct Entry {
    Data data;
    enum { AsWritten, Unfolding, Whole } text = AsWritten;
    bool isPart = false;                                  // only used by other entries, not an asset itself
    Ref<Asset> asset;                                     // built on first use
};
std::unordered_map<std::string, Entry>& Entries() { static auto* e = new std::unordered_map<std::string, Entry>; return *e; }
std::vector<std::string>& Order() { static auto* names = new std::vector<std::string>; return *names; }
std::unordered_map<std::string, AssetType>& AssetTypes() { static auto* types = new std::unordered_map<std::string, AssetType>; return *types; }
std::vector<Assets::Source>& Sources() { static auto* sources = new std::vector<Assets::Source>; return *sources; }
std::string folder;

const AssetType* FindAssetType(const std::string& name) {
    auto found = AssetTypes().find(name);
    return found == AssetTypes().end() ? nullptr : &found->second;
}

void Complain(const Data& at, const std::string& what) { LogError(at.Place() + ": " + what); }

std::string NothingNamed(const std::string& name) { return "there is nothing named '" + name + "'" + DidYouMean(name, Order()); }

// Turns a name without braces into an empty record; reports anything else.
void TakeForRecord(Data& d) {
    if (d.kind == Data::Record) return;
    if (d.kind == Data::List) Complain(d, "{ ... } is expected, not a list");
    else if (d.text != "yes") Complain(d, Entries().contains(d.text) ? "'" + d.text + "' needs braces here: " + d.text + " { }" : NothingNamed(d.text));
    d.kind = Data::Record;
    d.text.clear();
    d.items.clear();
}

void Unfold(Data& d);
const Data& WholeText(Entry& entry) {
    if (entry.text == Entry::AsWritten) {
        entry.text = Entry::Unfolding;
        try { entry.data.Read(); } catch (const DataError& e) { LogError(e.what()); entry.data.kind = Data::Record; }
        TakeForRecord(entry.data);
        Unfold(entry.data);
        entry.text = Entry::Whole;
    }
    return entry.data;
}

// Replaces "button { changes }" by the changed copy of button, at every level. If `text` isn't empty afterwards, it is the
// type of a configuration asset.
void Unfold(Data& d) {
    if (d.kind == Data::Record && !d.text.empty() && !FindAssetType(d.text)) {
        std::string name = std::exchange(d.text, "");
        auto base = Entries().find(name);
        if (base == Entries().end()) Complain(d, NothingNamed(name));
        else if (base->second.text == Entry::Unfolding) Complain(d, "'" + name + "' is made from itself");
        else {
            Data whole = WholeText(base->second);
            whole.Overlay(d);
            whole.line = d.line;
            whole.file = d.file;
            d = std::move(whole);
        }
    }
    for (auto& [key, inner] : d.items) {
        if (key.starts_with('@')) TakeForRecord(inner);
        Unfold(inner);
    }
}

// Validation waits until all assets that refer to each other are loaded: two templates may use each other.
class Loading {
public:
    Loading() { _depth++; }
    ~Loading() {
        if (--_depth > 0) return;
        for (auto& [place, validate] : std::exchange(_waiting, {})) Guard(place.c_str(), validate);
    }
    template <class T> static void ValidateLater(T* thing, const std::string& place) { _waiting.emplace_back(place, [thing] { thing->OnValidate(); }); }
private:
    static inline int _depth = 0;
    static inline std::vector<std::pair<std::string, std::function<void()>>> _waiting;
};
}

static bool Fits(const Kind& reference, Thing* t) { Ref<Thing> probe; return reference.aim(&probe, t); }   // all Refs have the same memory layout

bool RegisterAssetType(AssetType type) { return AssetTypes().emplace(type.name, type).second; }

// ---- configuration assets ----

void AssetLoader::Complain(const Data& at, const std::string& what) { ::Complain(at, what); }

Thing* AssetLoader::Inner(const Data& d, const Kind&) {
    Complain(d, "'" + d.text + "' is an inner object, and those are only reached inside their template");
    return nullptr;
}

Thing* AssetLoader::Asset(const Data& d, const Kind& reference) {
    if (d.kind == Data::Record) {                         // defined inline; has the reference's type unless it names another
        Data data = d;
        if (data.text.empty() && FindAssetType(reference.targetType())) data.text = reference.targetType();
        return Assets::Build("(" + d.Place() + ")", data);
    }
    Thing* found = Assets::Find(d.text, &reference);
    if (!found && Entries().contains(d.text)) Complain(d, "'" + d.text + "' is no " + reference.targetType());
    else if (!found) {
        std::vector<std::string> names = Order();
        for (auto& source : Sources()) std::ranges::move(source.names(), std::back_inserter(names));
        auto fits = [&](const std::string& name) { return Assets::Find(name, &reference) != nullptr; };
        Complain(d, "there is no " + reference.targetType() + " named '" + d.text + "'" + DidYouMean(d.text, names, fits));
    }
    return found;
}

// ---- templates ----

class TemplateBuilder : public AssetLoader {
public:
    GameObject* Build(const std::string& name, const Data& data) {
        _root = Make(name, data, nullptr);
        // Only now can references find their inner objects.
        for (auto& [part, fields] : _waiting) {
            _asking = part->gameObject;
            LoadRecord(part, part->Type().fields(), fields, *this);
        }
        for (auto& [part, fields] : _waiting) WireByName(part);
        for (auto& [part, fields] : _waiting) Loading::ValidateLater(part, part->Type().name);
        return _root;
    }

    Thing* Inner(const Data& d, const Kind& reference) override {
        std::string_view name = std::string_view(d.text).substr(1);
        if (Thing* found = Nearest(_asking, name, reference)) return found;
        std::vector<std::string_view> names;
        NamesBelow(_root, names);
        bool isThere = std::ranges::find(names, name) != names.end();
        Complain(d, isThere ? "'" + d.text + "' has no " + reference.targetType() : "there is no '" + d.text + "' in " + _root->name + DidYouMean(name, names));
        return nullptr;
    }

private:
    GameObject* Make(const std::string& name, const Data& data, GameObject* parent) {
        auto* o = new GameObject(GameObject::Unborn());
        o->_prototype = true;
        o->name = name;
        o->_cloneIndex = _count++;
        if (parent) o->Enter(parent);
        for (auto& [key, value] : data.items) {
            if (key[0] == '@') Make(key.substr(1), value, o);
            else if (key[0] >= 'A' && key[0] <= 'Z') MakeComponent(o, key, value);
            else SetOwn(o, key, value);
        }
        return o;
    }

    void MakeComponent(GameObject* o, const std::string& key, const Data& fields) {
        std::string typeName = key.substr(0, key.find('#'));          // BoxCollider#2: a second one
        const ComponentType* type = FindComponentType(typeName);
        if (!type) return Complain(fields, "there is no component '" + typeName + "'" + DidYouMean(typeName, ComponentTypeNames()));
        Component* c = o->NewComponent(*type);
        c->_cloneIndex = _count++;
        Data own = fields;
        if (auto* enabled = own.Find("enabled"); enabled && own.kind == Data::Record && !type->fields().Find("enabled")) {
            LoadValue(&c->_enabled, *KindOf(Is<bool>()), *enabled, *this);
            std::erase_if(own.items, [](auto& i) { return i.first == "enabled"; });
        }
        _waiting.emplace_back(c, std::move(own));
    }

    // Fields of the object itself. Others belong to its RectTransform, which is added for the first of them.
    void SetOwn(GameObject* o, const std::string& key, const Data& value) {
        Vec3 v;
        if (key == "tag") LoadValue(&o->tag, *KindOf(Is<std::string>()), value, *this);
        else if (key == "active") LoadValue(&o->_activeSelf, *KindOf(Is<bool>()), value, *this);
        else if (key == "layer") {
            int layer = LayerIndex(value.text);
            if (layer < 0) return Complain(value, "there is no layer '" + value.text + "'");
            o->layer = layer;
        } else if (key == "position") {
            LoadValue(&v, *KindOf(Is<Vec3>()), value, *this);
            o->SetLocalPosition(v);
        } else if (key == "scale") {
            v = {1, 1, 1};
            if (value.kind == Data::Word) {               // one number for all axes
                LoadValue(&v.x, *KindOf(Is<float>()), value, *this);
                v = {v.x, v.x, v.x};
            } else LoadValue(&v, *KindOf(Is<Vec3>()), value, *this);
            o->SetLocalScale(v);
        } else if (key == "rotation") {                   // degrees: one number turns in the plane of the game
            if (value.kind == Data::Word) LoadValue(&v.z, *KindOf(Is<float>()), value, *this);
            else LoadValue(&v, *KindOf(Is<Vec3>()), value, *this);
            o->SetLocalRotation(Quat::Euler(v));
        } else {
            static const char* const Rectangle = "RectTransform";
            const ComponentType* type = FindComponentType(Rectangle);
            if (!type || !type->fields().Find(key))
                return Complain(value, "an object has no '" + key + "'; it has tag, layer, active, position, rotation, scale");
            Data fields;
            fields.kind = Data::Record; fields.file = value.file; fields.line = value.line;
            fields.items.emplace_back(key, value);
            for (Component* c : o->_components) if (c->_type == type) { _waiting.emplace_back(c, fields); return; }
            MakeComponent(o, Rectangle, fields);
        }
    }

    static Thing* Search(GameObject* o, std::string_view name, const Kind& reference) {
        if (o->name == name) {
            if (Fits(reference, o)) return o;
            for (Component* c : o->_components) if (Fits(reference, c)) return c;
        }
        for (GameObject* child : o->_children) if (Thing* t = Search(child, name, reference)) return t;
        return nullptr;
    }
    // Searches the object and its children, then those of its parent, and so on: two sliders in one screen each find their own handle.
    static Thing* Nearest(GameObject* from, std::string_view name, const Kind& reference) {
        for (GameObject* o = from; o; o = o->_parent) if (Thing* t = Search(o, name, reference)) return t;
        return nullptr;
    }
    static void NamesBelow(const GameObject* o, std::vector<std::string_view>& names) {
        for (const GameObject* child : o->_children) { names.push_back(child->name); NamesBelow(child, names); }
    }
    static Thing* Beside(Component* c, const Field& f) {
        for (Component* other : c->gameObject->_components)
            if (other != c && EqualsIgnoreCase(other->_type->name, f.name) && Fits(*f.kind, other)) return other;
        return nullptr;
    }
    void WireByName(Component* c) {
        for (auto& f : c->Type().fields().fields) {
            if (f.runtime || f.kind->shape != Kind::Reference || f.kind->asset) continue;
            void* at = reinterpret_cast<char*>(c) + f.offset;
            if (f.kind->target(at)) continue;
            Thing* named = Nearest(c->gameObject, f.name, *f.kind);
            f.kind->aim(at, named ? named : Beside(c, f));
        }
    }

    GameObject *_root = nullptr, *_asking = nullptr;      // asking: whose component is being read
    int _count = 0;
    std::vector<std::pair<Component*, Data>> _waiting;
};

Template::~Template() = default;

// ---- copies of templates ----

class TemplateCloner {
public:
    // `place` is called before any hook of the copy.
    template <class Place> static GameObject* Create(const Template* source, GameObject* parent, Place place) {
        if (!source) throw EmptyRef(typeid(Template).name());
        GameObject* o = Clone(source);
        o->Enter(parent);
        place(o);
        if (parent) parent->NotifyChildrenChanged();
        o->UpdateActive();
        return o;
    }

private:
    static GameObject* Clone(const Template* source) {
        size_t from = _clones.size();                     // used as a stack: creating one copy may create others
        GameObject* copy = Tree(source->Prototype(), nullptr, source, from);
        Fields(source->Prototype(), from);
        _clones.resize(from);
        return copy;
    }

    static void Remember(size_t index, Thing* copy) { if (_clones.size() <= index) _clones.resize(index + 1); _clones[index] = copy; }

    static GameObject* Tree(const GameObject* p, GameObject* parent, const Template* source, size_t from) {
        auto* o = new GameObject(GameObject::Unborn());
        o->name = p->name; o->tag = p->tag; o->layer = p->layer;
        o->_activeSelf = p->_activeSelf;
        std::copy_n(p->_at, 3, o->_at);
        o->_rotation = p->_rotation; o->_scale = p->_scale;
        o->_stale = true;
        Remember(from + size_t(p->_cloneIndex), o);
        if (parent) o->Enter(parent); else o->_template = source;
        for (const Component* c : p->_components) {
            Component* copy = o->NewComponent(*c->_type);
            copy->_enabled = c->_enabled;
            Remember(from + size_t(c->_cloneIndex), copy);
        }
        for (const GameObject* child : p->_children) Tree(child, o, source, from);
        return o;
    }

    static void Fields(const GameObject* p, size_t from) {
        for (const Component* c : p->_components)
            CopyRecord(static_cast<Component*>(_clones[from + size_t(c->_cloneIndex)]), c, c->_type->fields(), Aim, &from);
        for (const GameObject* child : p->_children) Fields(child, from);
    }

    static Thing* Aim(Thing* target, void* context) {     // a reference into the template becomes one into the copy
        size_t from = *static_cast<size_t*>(context);
        if (auto* o = dynamic_cast<GameObject*>(target)) return o->_prototype ? _clones[from + size_t(o->_cloneIndex)] : o;
        if (auto* c = dynamic_cast<Component*>(target)) return c->gameObject->_prototype ? _clones[from + size_t(c->_cloneIndex)] : c;
        return target;
    }
    static inline std::vector<Thing*> _clones;
};

GameObject* Instantiate(const Template* source, GameObject* parent) {
    return TemplateCloner::Create(source, parent, [](GameObject*) {});
}

GameObject* Instantiate(const Template* source, Vec3 position, const Quat& rotation, GameObject* parent) {
    return TemplateCloner::Create(source, parent, [&](GameObject* o) {
        o->SetPosition(position);
        o->SetRotation(rotation);
    });
}

// ---- the store ----

static void NameColors(const Data& palette) {
    AssetLoader loader;
    for (auto& [name, value] : palette.items) {
        Color c;
        LoadValue(&c, *KindOf(Is<Color>()), value, loader);
        NameColor(name, c);
    }
}

static void AddEntry(const std::string& name, Data& data, bool isPart) {
    if (auto old = Entries().find(name); old != Entries().end())
        return Complain(data, "'" + name + "' stands already at " + old->second.data.Place());
    Entry& entry = Entries()[name];
    entry.data = std::move(data);
    entry.isPart = isPart;
    Order().push_back(name);
}

void Assets::LoadText(std::string_view text, const std::string& fileName) {
    try {
        Data file = ParseEntries(text, fileName);
        for (auto& [name, data] : file.items) {
            if (name == "palette") { data.Read(); NameColors(data); }
            else if (name == "parts") { data.ReadEntries(); for (auto& [part, its] : data.items) AddEntry(part, its, true); }
            else AddEntry(name, data, false);
        }
    } catch (const DataError& e) { LogError(e.what()); }
}

static void LoadTexts(const std::filesystem::path& below, const std::string& except) {
    std::vector<std::filesystem::path> files;
    for (std::filesystem::recursive_directory_iterator f(below), end; f != end; ++f) {
        if (f->is_directory() && f->path().filename() == except) f.disable_recursion_pending();
        else if (f->path().extension() == ".txt") files.push_back(f->path());
    }
    std::sort(files.begin(), files.end());
    for (auto& file : files) {
        std::string name = "assets/" + file.lexically_relative(folder).string();
        if (auto text = ReadWholeFile(file)) Assets::LoadText(*text, name); else LogError(name + " can't be read");
    }
}

void Assets::LoadFolder(const std::string& path, const std::string& except) {
    folder = path;
    LoadTexts(folder, except);
}

void Assets::LoadPart(const std::string& part) { LoadTexts(folder + "/" + part, ""); }

const std::string& Assets::Folder() { return folder; }

// Two steps, so that assets may refer to each other in a circle: the second finds the first while it is being filled.
static Asset* Make(const std::string& name, const Data& data) {
    const AssetType* type = FindAssetType(data.text);
    Asset* asset = type ? type->make() : new Template;
    asset->name = name;
    return asset;
}

void Assets::Fill(Asset* asset, const Data& data) {
    Loading loading;
    if (auto* t = dynamic_cast<Template*>(asset)) { t->_prototype = TemplateBuilder().Build(t->name, data); return; }
    const AssetType* type = FindAssetType(data.text);
    AssetLoader loader;
    LoadRecord(asset, type->fields(), data, loader);
    Loading::ValidateLater(asset, type->name);
}

Asset* Assets::Build(const std::string& name, const Data& data) {
    Asset* asset = Make(name, data);
    Fill(asset, data);
    return asset;
}

Asset* Assets::Find(std::string_view name, const Kind* reference) {
    auto fits = [&](Asset* a) { return a && (!reference || Fits(*reference, a)); };
    if (auto found = Entries().find(std::string(name)); found != Entries().end() && !found->second.isPart) {
        if (!found->second.asset) {
            const Data& data = WholeText(found->second);
            Asset* asset = Make(found->first, data);
            found->second.asset = asset;
            Fill(asset, data);
            if (fits(asset)) return asset;
        } else if (Asset* asset = found->second.asset.get(); fits(asset)) return asset;
    }
    for (auto& source : Sources()) if (Asset* a = source.find(name); fits(a)) return a;
    return nullptr;
}

std::vector<std::string> Assets::Names() {
    auto names = Order();
    std::erase_if(names, [](auto& name) { return Entries()[name].isPart; });
    return names;
}

std::vector<Asset*> Assets::All() {
    std::vector<Asset*> all;
    for (auto& name : Names()) if (Asset* a = Find(name)) all.push_back(a);
    return all;
}
void Assets::AddSource(Source source) { Sources().push_back(source); }

// ---- what a scene in the background has to wait for: see world.h ----

static void GatherMissing(const std::string& name, std::vector<std::string>& into, std::unordered_set<std::string>& seen);
static void GatherMissing(const Data& data, std::vector<std::string>& into, std::unordered_set<std::string>& seen) {
    if (data.kind == Data::Word) GatherMissing(data.text, into, seen);
    for (auto& [key, inner] : data.items) GatherMissing(inner, into, seen);
}
static void GatherMissing(const std::string& name, std::vector<std::string>& into, std::unordered_set<std::string>& seen) {
    auto found = Entries().find(name);
    if (found == Entries().end() || found->second.isPart || found->second.asset || !seen.insert(name).second) return;
    GatherMissing(WholeText(found->second), into, seen);
    into.push_back(name);
}
std::optional<std::vector<std::string>> MissingAssets(const std::string& name) {
    auto found = Entries().find(name);
    if (found == Entries().end() || found->second.isPart || !WholeText(found->second).text.empty()) return std::nullopt;
    std::vector<std::string> missing;
    std::unordered_set<std::string> seen;
    GatherMissing(name, missing, seen);
    return missing;
}
