#include "engine/draw/renderer.h"
#include "engine/base/log.h"
#include "engine/draw/scene.h"
#include <algorithm>

namespace {
const std::vector<std::string>& LayerNames() {            // from back to front
    static const auto* names = new std::vector<std::string>{"Background", "Default", "Player", "Foreground", "ForegroundFX", "UI"};
    return *names;
}
int FindLayer(std::string_view name) {
    auto found = std::ranges::find(LayerNames(), name);
    return found == LayerNames().end() ? -1 : int(found - LayerNames().begin());
}
}

SortingLayer::SortingLayer() : index(FindLayer("Default")) {}
SortingLayer::SortingLayer(std::string_view name) : index(FindLayer(name)) {
    if (index >= 0) return;
    LogErrorOnce("sorting layer " + std::string(name), "there is no sorting layer '" + std::string(name) + "'");
    index = FindLayer("Default");
}
const std::string& SortingLayer::Name() const { return LayerNames()[size_t(index)]; }

const Kind* KindOf(Is<SortingLayer>) {
    static const Kind k = CustomKind<SortingLayer>("a sorting layer: Background, Default, Player, Foreground ...",
        [](SortingLayer& layer, const Data& d) {
            int index = FindLayer(d.text);
            if (index >= 0) layer.index = index;
            return index >= 0;
        },
        [](const SortingLayer& layer) { return layer.Name(); });
    return &k;
}

void Renderer::Describe(Fields& f) {
    FIELDS(sortingLayer, order, material, block);
    f.Check([](const void* r, const Data& text, Loader& loader) { Material::CheckBlock(static_cast<const Renderer*>(r)->material.get(), text, loader); });
}

// ---- enabled renderers ----

static std::vector<Renderer*>& Enlisted() { static auto* all = new std::vector<Renderer*>; return *all; }
static bool holes = false;

std::vector<Renderer*>& VisibleRenderers() {
    auto& all = Enlisted();
    if (!std::exchange(holes, false)) return all;
    std::erase(all, nullptr);
    for (size_t i = 0; i < all.size(); i++) all[i]->_place = i;
    return all;
}

void Renderer::OnEnlist() {
    auto& all = Enlisted();
    if (all.size() == all.capacity()) VisibleRenderers();  // removes the holes, so that the list doesn't grow while nothing is drawn
    _place = all.size();
    all.push_back(this);
}
void Renderer::OnDelist() {
    Enlisted()[_place] = nullptr;
    holes = true;
}
