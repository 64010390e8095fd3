#include "engine/base/align.h"

static constexpr const char* AlignNames[] = {"top-left", "top", "top-right", "left", "center", "right", "bottom-left", "bottom", "bottom-right"};

const Kind* KindOf(Is<Align>) {
    static const Kind k{.shape = Kind::Custom, .size = sizeof(Align),
        .parse = [](void* v, const Data& d) {
            for (int i = 0; i < 9; i++) if (d.text == AlignNames[i]) { *static_cast<Align*>(v) = Align(i); return true; }
            return false;
        },
        .print = [](const void* v) { return std::string(AlignNames[int(*static_cast<const Align*>(v))]); },
        .copy = [](void* to, const void* from) { *static_cast<Align*>(to) = *static_cast<const Align*>(from); },
        .expects = "one of top-left, top, top-right, left, center, right, bottom-left, bottom, bottom-right"};
    return &k;
}

const Kind* KindOf(Is<Edges>) {
    static const Kind k{.shape = Kind::Custom, .size = sizeof(Edges),
        .parse = [](void* v, const Data& d) {
            auto& e = *static_cast<Edges*>(v);
            const Kind* number = KindOf(Is<Color>());     // four numbers in a list
            if (d.kind == Data::List && d.items.size() == 4) {
                Color four;
                if (!number->parse(&four, d)) return false;
                e = {four.r, four.g, four.b, four.a};
                return true;
            }
            char* end;
            float all = std::strtof(d.text.c_str(), &end);
            if (d.kind != Data::Word || *end || !std::isfinite(all)) return false;
            e = {all, all, all, all};
            return true;
        },
        .print = [](const void* v) {
            auto& e = *static_cast<const Edges*>(v);
            Color four{e.left, e.top, e.right, e.bottom};
            return KindOf(Is<Color>())->print(&four);
        },
        .copy = [](void* to, const void* from) { *static_cast<Edges*>(to) = *static_cast<const Edges*>(from); },
        .expects = "margins: [left top right bottom], or one number for all"};
    return &k;
}
