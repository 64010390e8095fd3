#include "engine/skeleton/data.h"

ASSET(SkeletonData)

void SkeletonData::Describe(Fields& f) {
    FIELDS(scale, defaultMix);
    f["defaultMix"].Range(0, 10);
    auto keep = [](void* asset, const char* word, const Data& d) {
        if (d.kind == Data::Record) static_cast<SkeletonData*>(asset)->_source.items.emplace_back(word, d);
        return d.kind == Data::Record;
    };
    // These parts refer to each other, so OnValidate reads them all. Static, as the functions below can't capture anything.
    static auto& Keep = *new auto(keep);
    f.Word("bones", "bones: { hips { at: [0 90]  thigh { ... } } }", [](void* a, const Data& d) { return Keep(a, "bones", d); });
    f.Word("reach", "what reaches for what: { shin { target: foot } }", [](void* a, const Data& d) { return Keep(a, "reach", d); });
    f.Word("trails", "what streams in the wind: { scarf { weight: 2 } }", [](void* a, const Data& d) { return Keep(a, "trails", d); });
    f.Word("slots", "slots from back to front: { leg: thigh }", [](void* a, const Data& d) { return Keep(a, "slots", d); });
    f.Word("skins", "skins: { default { leg { sprite: ... } } }", [](void* a, const Data& d) { return Keep(a, "skins", d); });
    f.Word("animations", "animations: { run { ... } }", [](void* a, const Data& d) { return Keep(a, "animations", d); });
}

template <class List> static auto FindNamed(const List& list, std::string_view name) -> decltype(list.data()) {
    for (auto& item : list) if (item.name == name) return &item;
    return nullptr;
}
const SkeletonData::Animation* SkeletonData::FindAnimation(std::string_view name) const { return FindNamed(_animations, name); }
const SkeletonData::Skin* SkeletonData::FindSkin(std::string_view name) const { return FindNamed(_skins, name); }

// ---- poses ----

void Pose::Clear() {
    std::fill(bones.begin(), bones.end(), BonePose());
    std::fill(slots.begin(), slots.end(), SlotPose());
}

void Pose::Blend(const Pose& to, float weight) {
    for (size_t i = 0; i < bones.size(); i++) {
        BonePose& a = bones[i];
        const BonePose& b = to.bones[i];
        a.moved |= b.moved;
        if (!a.moved) continue;
        a.at = Lerp(a.at, b.at, weight);
        a.scale = Lerp(a.scale, b.scale, weight);
        a.angle += std::remainder(b.angle - a.angle, 360.f) * weight;      // the shorter way round
    }
    for (size_t i = 0; i < slots.size(); i++) {
        SlotPose& a = slots[i];
        const SlotPose& b = to.slots[i];
        if (weight >= 0.5f) a.show = b.show;
        a.colored |= b.colored;
        if (a.colored) a.color = Lerp(a.color, b.color, weight);
    }
}

void SkeletonData::Animation::AddTo(Pose& pose, float time, float weight) const {
    auto within = [&](float t) { return _cycle && length > 0 ? t - std::floor(t / length) * length : t; };
    for (const Motion& m : _motions) {
        BonePose& b = pose.bones[size_t(m.bone)];
        float t = within(time - m.later);
        auto move = [&](const Curve& curve, float& value, uint8_t what) {
            if (curve.Empty()) return;
            value = Lerp(value, curve.Evaluate(t), weight);
            b.moved |= what;
        };
        move(m.x, b.at.x, BonePose::Place);
        move(m.y, b.at.y, BonePose::Place);
        move(m.angle, b.angle, BonePose::Angle);
        move(m.scaleX, b.scale.x, BonePose::Scale);
        move(m.scaleY, b.scale.y, BonePose::Scale);
    }
    for (const Change& c : _changes) {
        SlotPose& s = pose.slots[size_t(c.slot)];
        float t = within(time);
        if (!c.shows.empty() && weight >= 0.5f) {
            const std::pair<float, int>* last = _cycle ? &c.shows.back() : nullptr;
            for (auto& show : c.shows) if (show.first <= t) last = &show;
            if (last) s.show = last->second;
        }
        if (!c.color.Empty()) { s.color = Lerp(s.color, c.color.Evaluate(t), weight); s.colored = true; }
    }
}

// ---- reading ----

namespace {
struct BoneWords { Vec2 at, scale{1, 1}; float angle = 0, length = 0; void Describe(Fields& f) { FIELDS(at, angle, length, scale); } };
struct ReachWords { std::string target; float bend = 1; void Describe(Fields& f) { FIELDS(target, bend); } };
struct TrailWords {
    float weight = 2;                                     // how fast it sinks in still air, units per second
    float flutter = 0.2f;                                 // how far it waves, as a part of the wind
    void Describe(Fields& f) { FIELDS(weight, flutter); }
};
struct SlotWords { std::string bone, show; Color color; void Describe(Fields& f) { FIELDS(bone, show, color); } };
struct AttachmentWords {
    Ref<Sprite> sprite;
    Vec2 at, scale{1, 1}, size;
    float angle = 0;
    Color color;
    std::vector<std::string> along;
    void Describe(Fields& f) { FIELDS(sprite, at, angle, scale, size, color, along); }
};
struct AnimationWords { float length = 0; bool cycle = false; void Describe(Fields& f) { FIELDS(length, cycle); } };
struct MotionWords { std::string like; float later = 0; void Describe(Fields& f) { FIELDS(like, later); } };
}

class SkeletonReader : public AssetLoader {
public:
    explicit SkeletonReader(SkeletonData& to) : _to(to) {}

    void Read(const Data& source) {
        auto each = [&](const char* word, auto read) { if (const Data* d = source.Find(word)) for (auto& [name, value] : d->items) read(name, value); };
        each("bones", [&](auto& name, const Data& d) { ReadBone(name, d, -1); });
        if (_to._bones.empty()) _to._bones.push_back({"root"});
        each("reach", [&](auto& name, const Data& d) { ReadReach(name, d); });
        each("trails", [&](auto& name, const Data& d) { ReadTrail(name, d); });
        each("slots", [&](auto& name, const Data& d) { ReadSlot(name, d); });
        _to._skins.push_back({"default", {}});
        each("skins", [&](auto& name, const Data& d) { ReadSkin(name, d); });
        for (auto& skin : _to._skins) {
            skin.attachments.resize(_to._slots.size());
            for (size_t i = 0; i < _to._slots.size(); i++) skin.attachments[i].resize(_to._slots[i].attachments.size(), SlotPose::None);
        }
        if (const Data* slots = source.Find("slots")) ReadShows(*slots);
        each("animations", [&](auto& name, const Data& d) { ReadAnimation(name, d); });
    }

private:
    // Loads the fields of `words`, and returns the remaining entries: what is inside this one.
    template <class Words> std::vector<std::pair<std::string, Data>> Load(Words& words, const Data& d) {
        std::vector<std::pair<std::string, Data>> inner;
        if (d.kind == Data::Word && d.text == "yes") return inner;
        if (d.kind != Data::Record) { Complain(d, "{ ... } is expected"); return inner; }
        const TypeInfo& type = TypeInfoOf<Words>();
        Data own = d;
        std::erase_if(own.items, [&](auto& i) {
            bool isInner = !type.Find(i.first) && (i.second.kind == Data::Record || (i.second.kind == Data::Word && i.second.text == "yes"));
            if (isInner) inner.push_back(i);
            return isInner;
        });
        LoadRecord(&words, type, own, *this);
        return inner;
    }

    template <class List> int Number(const List& list, const std::string& name, const char* what, const Data& at) {
        for (size_t i = 0; i < list.size(); i++) if (list[i].name == name) return int(i);
        std::vector<std::string_view> names;
        for (auto& item : list) names.push_back(item.name);
        Complain(at, "there is no " + std::string(what) + " named '" + name + "'" + DidYouMean(name, names));
        return -1;
    }
    int BoneNumber(const std::string& name, const Data& at) { return Number(_to._bones, name, "bone", at); }

    void ReadBone(const std::string& name, const Data& d, int parent) {
        BoneWords w;
        auto children = Load(w, d);
        int own = int(_to._bones.size());
        _to._bones.push_back({name, parent, w.at * _to.scale, w.scale, w.angle, w.length * _to.scale});
        for (auto& [child, data] : children) ReadBone(child, data, own);
    }

    void ReadReach(const std::string& name, const Data& d) {
        ReachWords w;
        Load(w, d);
        int bone = BoneNumber(name, d), target = BoneNumber(w.target, d);
        if (bone < 0 || target < 0) return;
        const auto& b = _to._bones[size_t(bone)];
        if (b.parent < 0 || b.length <= 0) return Complain(d, "'" + name + "' needs a parent and a length to reach for something");
        _to._reaches.push_back({bone, target, w.bend});
    }

    void ReadTrail(const std::string& name, const Data& d) {
        TrailWords w;
        Load(w, d);
        SkeletonData::Trail trail{{}, w.weight, w.flutter};
        for (int bone = BoneNumber(name, d); bone >= 0;) {
            if (_to._bones[size_t(bone)].length <= 0) return Complain(d, "'" + _to._bones[size_t(bone)].name + "' needs a length to trail");
            trail.bones.push_back(bone);
            int inner = bone + 1;                         // the first bone inside it comes right after it
            bone = size_t(inner) < _to._bones.size() && _to._bones[size_t(inner)].parent == bone ? inner : -1;
        }
        if (!trail.bones.empty()) _to._trails.push_back(std::move(trail));
    }

    void ReadSlot(const std::string& name, const Data& d) {
        SlotWords w;
        if (d.kind == Data::Word) w.bone = d.text == "yes" ? name : d.text; else Load(w, d);
        if (w.bone.empty()) w.bone = name;
        _to._slots.push_back({name, std::max(0, BoneNumber(w.bone, d)), SlotPose::None, w.color, {name}});
    }

    // What slots show at first can only be looked up once the skins are read.
    void ReadShows(const Data& slots) {
        for (auto& [name, d] : slots.items) {
            const Data* show = d.Find("show");
            int slot = Number(_to._slots, name, "slot", d);
            _to._slots[size_t(slot)].show = show ? ShowNumber(slot, *show) : 0;
        }
    }
    int ShowNumber(int slot, const Data& d) {
        auto& names = _to._slots[size_t(slot)].attachments;
        if (d.text == "none") return SlotPose::None;
        auto found = std::find(names.begin(), names.end(), d.text);
        if (found != names.end()) return int(found - names.begin());
        Complain(d, "no skin has anything named '" + d.text + "' for the slot '" + _to._slots[size_t(slot)].name + "'");
        return SlotPose::None;
    }

    void ReadSkin(const std::string& name, const Data& d) {
        auto known = std::find_if(_to._skins.begin(), _to._skins.end(), [&](auto& s) { return s.name == name; });
        size_t skin = size_t(known - _to._skins.begin());
        if (known == _to._skins.end()) _to._skins.push_back({name, {}});
        for (auto& [slotName, data] : d.items) {
            int slot = Number(_to._slots, slotName, "slot", data);
            if (slot < 0) continue;
            AttachmentWords w;
            auto several = Load(w, data);
            if (several.empty()) Put(skin, slot, slotName, w, data);
            for (auto& [attachment, inner] : several) {
                AttachmentWords own = w;                  // values around them apply to all
                Load(own, inner);
                Put(skin, slot, attachment, own, inner);
            }
        }
    }
    void Put(size_t skin, int slot, const std::string& name, const AttachmentWords& w, const Data& at) {
        SkeletonData::Attachment a{w.sprite, w.at * _to.scale, w.scale, w.size * _to.scale, w.angle, w.color, {}};
        for (auto& bone : w.along) if (int i = BoneNumber(bone, at); i >= 0) a.along.push_back(i);
        auto& names = _to._slots[size_t(slot)].attachments;
        size_t number = size_t(std::find(names.begin(), names.end(), name) - names.begin());
        if (number == names.size()) names.push_back(name);
        auto& slots = _to._skins[skin].attachments;
        if (slots.size() <= size_t(slot)) slots.resize(size_t(slot) + 1);
        auto& places = slots[size_t(slot)];
        if (places.size() <= number) places.resize(number + 1, SlotPose::None);
        places[number] = int(_to._attachments.size());
        _to._attachments.push_back(std::move(a));
    }

    void ReadAnimation(const std::string& name, const Data& d) {
        AnimationWords w;
        auto parts = Load(w, d);
        SkeletonData::Animation a;
        a.name = name;
        a.length = w.length;
        a._cycle = w.cycle;
        if (w.cycle && w.length <= 0) Complain(d, "a cycle needs its length");
        for (auto& [part, data] : parts) ReadMotion(a, part, data);
        _to._animations.push_back(std::move(a));
    }

    void ReadMotion(SkeletonData::Animation& a, const std::string& name, const Data& d) {
        SkeletonData::Animation::Motion motion;
        SkeletonData::Animation::Change change;
        Data rest = d;
        bool moves = false, changes = false;
        if (const Data* like = d.Find("like")) {
            int model = BoneNumber(like->text, *like);
            for (auto& m : a._motions) if (m.bone == model) { motion = m; moves = true; }
            if (!moves) Complain(*like, "'" + like->text + "' has to move before something can be like it");
        }
        std::erase_if(rest.items, [&](auto& item) {
            const auto& [word, value] = item;
            auto curve = [&, &value = value](Curve& to, float factor) { to = ReadCurve(value, a, factor); moves = true; };
            if (word == "x") curve(motion.x, _to.scale);
            else if (word == "y") curve(motion.y, _to.scale);
            else if (word == "angle") curve(motion.angle, 1);
            else if (word == "scaleX") curve(motion.scaleX, 1);
            else if (word == "scaleY") curve(motion.scaleY, 1);
            else if (word == "scale") { curve(motion.scaleX, 1); motion.scaleY = motion.scaleX; }
            else if (word == "show" || word == "color") {
                changes = true;
                change.slot = Number(_to._slots, name, "slot", value);
                if (change.slot < 0) return true;
                if (word == "show") { ReadShowKeys(a, change, value); return true; }
                LoadValue(&change.color, *KindOf(Is<Gradient>()), value, *this);
                if (!change.color.Empty()) Stretch(a, change.color.Keys().back().time);
            }
            else return false;
            return true;
        });
        MotionWords w;
        if (!rest.items.empty()) Load(w, rest);
        if (w.later != 0) motion.later = w.later;
        if (moves && (motion.bone = BoneNumber(name, d)) >= 0) a._motions.push_back(std::move(motion));
        if (changes && change.slot >= 0) a._changes.push_back(std::move(change));
    }

    void ReadShowKeys(SkeletonData::Animation& a, SkeletonData::Animation::Change& change, const Data& d) {
        if (d.kind != Data::List) { change.shows.emplace_back(0.f, ShowNumber(change.slot, d)); return; }
        for (auto& [_, key] : d.items) {
            float time = 0;
            if (key.items.size() != 2) { Complain(key, "[time name] is expected"); continue; }
            LoadValue(&time, *KindOf(Is<float>()), key.items[0].second, *this);
            change.shows.emplace_back(time, ShowNumber(change.slot, key.items[1].second));
            Stretch(a, time);
        }
    }

    Curve ReadCurve(const Data& d, SkeletonData::Animation& a, float factor) {
        Curve curve;
        if (d.kind != Data::List) {
            float value = 0;
            LoadValue(&value, *KindOf(Is<float>()), d, *this);
            return Curve({{0, value * factor}});
        }
        LoadValue(&curve, *KindOf(Is<Curve>()), d, *this);
        auto keys = curve.Keys();
        if (keys.empty()) return curve;
        for (auto& key : keys) { key.value *= factor; key.in *= factor; key.out *= factor; }
        Stretch(a, keys.back().time);
        if (!a._cycle || a.length <= 0) return Curve(std::move(keys));

        // In a cycle the first key follows the last one, so that the slopes match there.
        bool sloped = false;
        for (auto& [_, key] : d.items) sloped |= key.items.size() > 2;
        if (keys.size() > 1 && keys.back().time >= keys.front().time + a.length) keys.pop_back();
        auto before = keys.back(), after = keys.front();
        before.time -= a.length;
        after.time += a.length;
        keys.insert(keys.begin(), before);
        keys.push_back(after);
        size_t n = keys.size();
        if (sloped) return Curve(std::move(keys));
        for (size_t i = 1; i + 1 < n; i++) {
            auto &a = keys[i - 1], &b = keys[i + 1];
            keys[i].in = keys[i].out = (b.value - a.value) / (b.time - a.time);
        }
        keys[0].out = keys[n - 2].out;
        keys[n - 1].in = keys[1].in;
        return Curve(std::move(keys));
    }
    static void Stretch(SkeletonData::Animation& a, float time) { if (!a._cycle) a.length = std::max(a.length, time); }

    SkeletonData& _to;
};

void SkeletonData::OnValidate() {
    SkeletonReader(*this).Read(_source);
    _source = {};
}
