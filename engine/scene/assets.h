// Assets: what the game is made of, read from the text files under assets/. Single instances that live as long as the
// process and are compared by identity.
//
//     coin { layer: Pickup  SpriteRenderer { sprite: coin-face }  CircleCollider { radius: 0.5 } }    a template
//     gem: coin { SpriteRenderer.sprite: gem-face }                                                   changes to another
//     main-run: GameplayConfigSO { startingLives: 3 }                                                 a configuration asset
//     parts { coin-row { count: 5 } }                                                                 reusable parts of other records
//
// A name before any braces says what they change: path: [coin-row { } coin-row { count: 9 }].
// In a template, `@label { ... }` is an inner object and a plain name before braces a component. A reference that is
// left empty finds the inner object of its own name, the nearest if there are several, or else the component of that name
// beside it: `canvasGroup` finds the CanvasGroup. A wrong word is reported with file, line and what would fit, and the rest
// loads.
#pragma once
#include "engine/scene/object.h"

class Asset : public Thing {
public:
    std::string name;
    virtual void OnValidate() {}                          // corrects authored values after loading
    void Describe(Fields&) {}
};

// A tree of objects to copy. Its prototype is never part of the scene, but its components can be read.
class Template final : public Asset {
public:
    ~Template() override;
    const GameObject* Prototype() const { return _prototype; }
    template <class T> Lookup<const T> Get() const { return Lookup<const T>(_prototype->GetComponent<T>()); }   // finds a component of the template's root
private:
    friend class Assets;
    GameObject* _prototype = nullptr;                     // never null once it is loaded
};

class Assets {
public:
    // Reads every .txt below the folder; files and entries may name each other in any order. The part `except` only comes with LoadPart.
    static void LoadFolder(const std::string& folder, const std::string& except = "");
    static void LoadPart(const std::string& part);        // reads a folder that LoadFolder left out, such as "debug"
    static void LoadText(std::string_view text, const std::string& fileName);

    // The asset of that name, built on first use; empty when there is none. Assets of different types may share a name.
    template <class T> static Lookup<T> Find(std::string_view name) { return Lookup(dynamic_cast<T*>(Find(name, KindOf(Is<Ref<T>>())))); }
    static Asset* Find(std::string_view name, const Kind* reference = nullptr);   // finds only assets that this kind of reference can hold
    template <class T> static std::vector<T*> FindAll();  // the result is in the order of the files
    static std::vector<std::string> Names();
    static const std::string& Folder();                   // other kinds of files lie there, too: fonts, shaders, pictures

    template <class T> static T* Create(std::string name) { T* a = new T; a->name = std::move(name); return a; }   // makes an asset while the game runs

    // Assets that don't come from text (sprites, sounds): asked for when no text entry fits. `names` is only needed to report a mistyped one.
    struct Source { Asset* (*find)(std::string_view name); std::vector<std::string> (*names)(); };
    static void AddSource(Source source);

    static Asset* Build(const std::string& name, const Data& data);   // builds an asset that is defined inline
private:
    static void Fill(Asset* asset, const Data& data);
    static std::vector<Asset*> All();
};

// Finds the assets that a text names, and reports what is wrong in it.
class AssetLoader : public Loader {
public:
    void Complain(const Data& at, const std::string& what) override;
    Thing* Inner(const Data& d, const Kind&) override;    // only templates have inner objects
    Thing* Asset(const Data& d, const Kind& reference) override;
};

struct AssetType {
    std::string name;
    Asset* (*make)();
    const TypeInfo& (*fields)();
};
bool RegisterAssetType(AssetType type);
#define ASSET(T) [[maybe_unused]] static const bool assetType##T = RegisterAssetType({TypeName<T>(), []() -> Asset* { return new T; }, TypeInfoOf<T>});

template <class T> std::vector<T*> Assets::FindAll() {
    std::vector<T*> out;
    for (Asset* a : All()) if (auto* t = dynamic_cast<T*>(a)) out.push_back(t);
    return out;
}
