// The base class of everything that is drawn on a canvas, such as images and texts.
#pragma once
#include "engine/draw/flat.h"
#include "engine/ui/rect.h"

constexpr float CanvasUnitsPerWorldUnit = 100;            // a sprite of 100 pixels per unit shows one pixel per canvas unit

// Changes the shape or colours of the graphics on its object before they are drawn: gradients, shadows.
class MeshEffect : public Component {
public:
    virtual void ModifyMesh(FlatMesh& mesh, const Graphic& graphic) = 0;
private:
    void OnEnlist() final;
    void OnDelist() final;
};

class Graphic : public Component {
public:
    Color color;
    Ref<Material> material;                               // a shared material; without one, the plain one
    bool raycastTarget = true;                            // catches touches
    Color tint;                                           // a control sets this to show its state. It is multiplied with the colour, and not authored
    // Values of this graphic alone, over those of its material: graphic->block.SetColor("_NeonColor", cyan).
    ShaderValues block;

    RectTransform* Transform() const;                     // added by the first component that needs it
    Material* OwnMaterial() { return _own.Of(material); } // a private copy, made on the first call and destroyed with the graphic

    // Adds its quads to the mesh, in its own colours, around the pivot.
    virtual void Build(FlatMesh& mesh, const PixelGrid& grid) = 0;
    virtual bool Hit(Vec2 local) const;                   // whether it catches a touch at that point of its rectangle
    virtual Vec2 PreferredSize(float width) const;        // what it asks of layout groups. `width` is what it may take, or infinite

    void Describe(Fields& f);
private:
    void OnEnlist() final;
    void OnDelist() final;
    OwnedMaterial _own;
};

// A copy of the graphic behind it, in one colour.
class Shadow : public MeshEffect {
public:
    Color effectColor{0, 0, 0, 0.5f};
    Vec2 effectDistance{3, -3};
    void ModifyMesh(FlatMesh& mesh, const Graphic& graphic) override;
    void Describe(Fields& f);
protected:
    void AddCopies(FlatMesh& mesh, std::initializer_list<Vec2> moves) const;
};

// Adds copies to all sides.
class Outline final : public Shadow {
public:
    Outline() { effectDistance = {2, 2}; }
    void ModifyMesh(FlatMesh& mesh, const Graphic& graphic) override;
};
