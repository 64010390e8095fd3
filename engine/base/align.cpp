#include "engine/base/align.h"

static constexpr const char* AlignNames[] = {"top-left", "top", "top-right", "left", "center", "right", "bottom-left", "bottom", "bottom-right"};

const Kind* KindOf(Is<Align>) {
    static const Kind k = CustomKind<Align>("one of top-left, top, top-right, left, center, right, bottom-left, bottom, bottom-right",
        [](Align& a, const Data& d) {
            for (int i = 0; i < 9; i++) if (d.text == AlignNames[i]) { a = Align(i); return true; }
            return false;
        },
        [](const Align& a) { return AlignNames[int(a)]; });
    return &k;
}

const Kind* KindOf(Is<Edges>) {
    static const Kind k = CustomKind<Edges>("margins: [left top right bottom], or one number for all",
        [](Edges& e, const Data& d) {
            if (d.kind == Data::List) return d.Numbers({&e.left, 4}, 4);
            float all;
            if (!d.Number(all)) return false;
            e = {all, all, all, all};
            return true;
        },
        [](const Edges& e) { return TextOf({e.left, e.top, e.right, e.bottom}); });
    return &k;
}
