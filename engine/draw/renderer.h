// Base class of the components that draw an object: sprites, meshes, lines, particles and skeletons.
#pragma once
#include "engine/draw/camera.h"

// Sorting layers, from the back to the front. Authored by name.
struct SortingLayer {
    int index;
    SortingLayer();                                       // the layer named Default
    SortingLayer(std::string_view name);                  // reports an unknown name and uses Default instead
    SortingLayer(const char* name) : SortingLayer(std::string_view(name)) {}
    const std::string& Name() const;
    bool operator==(const SortingLayer&) const = default;
};
const Kind* KindOf(Is<SortingLayer>);

class Renderer : public Component {
public:
    SortingLayer sortingLayer;
    int order = 0;

    // The shared material: changes affect everything that uses it.
    Ref<Material> material;
    // A private copy, made on the first call and used from then on. It is deleted with the renderer.
    Material* OwnMaterial() { return _own.Of(material); }
    // Values that override those of the material, for this renderer only: renderer->block.SetFloat("_Cutoff", 0.5f).
    ShaderValues block;

    virtual Bounds WorldBounds() const = 0;
    // Adds its vertices to the list. `call` already has the sort order, material and values.
    virtual void Draw(DrawList& list, DrawCall call, const Camera& camera) = 0;

    void Describe(Fields& f);
protected:
    void OnEnlist() override;
private:
    friend std::vector<Renderer*>& VisibleRenderers();
    void OnDelist() override;
    OwnedMaterial _own;
    size_t _place = 0;                                    // index in VisibleRenderers
};
