// What makes an object visible. Sprites, meshes, lines, particles and skeletons derive from it.
#pragma once
#include "engine/draw/camera.h"

// Sorting layers, from the back to the front. Authored by name.
struct SortingLayer {
    int index;
    SortingLayer();                                       // Default
    SortingLayer(std::string_view name);                  // an unknown one is reported and counts as Default
    SortingLayer(const char* name) : SortingLayer(std::string_view(name)) {}
    const std::string& Name() const;
    bool operator==(const SortingLayer&) const = default;
};
const Kind* KindOf(Is<SortingLayer>);

class Renderer : public Component {
public:
    SortingLayer sortingLayer;
    int order = 0;

    // The shared material: what changes in it shows on everything that uses it.
    Ref<Material> material;
    // A private copy, made on the first call and drawn from then on. It dies with the renderer.
    Material* OwnMaterial() { return _own.Of(material); }
    // Values of this renderer alone, over those of its material: renderer->block.SetFloat("_Cutoff", 0.5f).
    ShaderValues block;

    virtual Bounds WorldBounds() const = 0;
    // Adds what the camera sees of it. `call` holds its place in the order, material and values.
    virtual void Draw(DrawList& list, DrawCall call, const Camera& camera) = 0;

    void Describe(Fields& f);
protected:
    void OnEnlist() override;
private:
    friend std::vector<Renderer*>& VisibleRenderers();
    void OnDelist() override;
    OwnedMaterial _own;
    size_t _place = 0;                                    // among the visible ones
};
