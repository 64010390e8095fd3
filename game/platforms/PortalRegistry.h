// Links portals in pairs, by their name and the segment they are in. A third one stays without a partner.
#pragma once
#include "engine/base/ref.h"
#include <string>
#include <vector>

template <class Portal> class PortalRegistry {
public:
    bool Add(Portal* portal, const std::string& name, const void* place = nullptr) {   // returns false if there are two already
        Pair* pair = nullptr;
        for (Pair& p : _pairs) {
            if (!p.IsFree() && p.name == name && p.place == place) { pair = &p; break; }
            if (!pair && p.IsFree()) pair = &p;
        }
        if (!pair) pair = &_pairs.emplace_back();
        if (pair->IsFree()) { pair->name = name; pair->place = place; }
        for (auto& end : pair->ends) if (!end) { end = portal; return true; }
        return false;
    }
    void Remove(const Portal* portal) {
        for (Pair& p : _pairs) for (auto& end : p.ends) if (end.get() == portal) end = nullptr;
    }
    Portal* Other(const Portal* portal) const {           // returns nullptr if the portal has no partner
        for (const Pair& p : _pairs) for (int i : {0, 1}) if (p.ends[i].get() == portal) return p.ends[1 - i].get();
        return nullptr;
    }
private:
    struct Pair {
        std::string name;
        const void* place = nullptr;                      // the pointer is only compared
        Ref<Portal> ends[2];
        bool IsFree() const { return !ends[0] && !ends[1]; }
    };
    std::vector<Pair> _pairs;
};
