// Tells the player which version he has.
#pragma once
#include "engine/scene/component.h"
#include <string>

class Text;

class GameVersionLabel final : public Component {
public:
    void Refresh();
    void SetPrefix(const std::string& newPrefix, bool autoRefresh = true);
    void Awake() override { if (setInAwake) Refresh(); }
    void OnEnable() override { if (refreshOnEnable) Refresh(); }
    void Describe(Fields& f);
private:
    std::string prefix = "v";
    bool refreshOnEnable = true, setInAwake = true;
    Ref<Text> tmp;                                        // none: the one beside it
};
