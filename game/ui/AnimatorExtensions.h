// Sets parameters of an animator. Does nothing when the animator is null, or has no such parameter of that type.
#pragma once
#include "engine/scene/animator.h"

struct AnimatorExtensions {
    using Type = AnimatorParameterType;

    static bool HasParameterOfType(const Animator* a, const std::string& name, Type type) { const auto* p = Find(a, name); return p && p->type == type; }
    static bool HasParameter(const Animator* a, const std::string& name) { return Find(a, name); }
    static void SetBoolSafe(Animator* a, const std::string& name, bool value) { Set(a, name, Type::Bool, value); }
    static void SetFloatSafe(Animator* a, const std::string& name, float value) { Set(a, name, Type::Float, value); }
    static void SetIntegerSafe(Animator* a, const std::string& name, int value) { Set(a, name, Type::Int, float(value)); }
    static void SetTriggerSafe(Animator* a, const std::string& name) { Set(a, name, Type::Trigger, 1); }
    static void ResetTriggerSafe(Animator* a, const std::string& name) { Set(a, name, Type::Trigger, 0); }

private:
    static const AnimatorParameter* Find(const Animator* a, const std::string& name) {
        if (a && a->controller) for (auto& p : a->Parameters()) if (p.name == name) return &p;
        return nullptr;
    }
    static void Set(Animator* a, const std::string& name, Type type, float value) { if (HasParameterOfType(a, name, type)) a->Set(name, value); }
};
