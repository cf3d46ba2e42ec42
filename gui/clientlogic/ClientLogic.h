#pragma once

#include "Info/StateBundleInfo.h"

#include <functional>
#include <map>

namespace Kesk::Vorxen::ClientLogic {

using Database::Info::StateBundleInfo;

// The bundles that are active on one object, by the client's own rules of replacement.
class Object {
public:
    // Hears of a bundle that became active at a level, or ended at level 0.
    using Changed = std::function<void(const StateBundleInfo& bundle, int level)>;

    explicit Object(Changed changed) : changed(std::move(changed)) {}

    void StateChange(const StateBundleInfo& bundle, int level);

    // While a transformation lasts.
    bool IsUseSkillLocked() const { return useSkillLocked; }

private:
    void Apply(const StateBundleInfo& bundle, int level);
    void Report(const StateBundleInfo& bundle, int level);

    Changed changed;
    std::map<uint8_t, std::vector<const StateBundleInfo*>> groups; // by `sort`, the oldest first
    const StateBundleInfo* morphBundle = nullptr;
    bool useSkillLocked = false;
};

// The objects of a stage by serial number, with the bundles on them.
class Logic {
public:
    using Listener = std::function<void(uint32_t serial, const StateBundleInfo& bundle, int level)>;

    void SetListener(Listener wanted) { listener = std::move(wanted); }

    void AddObject(uint32_t serial);
    void RemoveObject(uint32_t serial);
    void Clear();
    void StateChange(uint32_t serial, const StateBundleInfo& bundle, int level);

    void SetLocalPlayerSerial(uint32_t serial);
    bool IsLocalPlayerUseSkillLocked() const;

private:
    Listener listener;
    std::map<uint32_t, Object> objects;
    uint32_t localPlayerSerial = 0;
};

}
