/*
 * Tracks which state bundles are active on each object of a stage and tells one listener when a
 * bundle starts or ends. Logic finds the object by serial, and Object settles what the new bundle
 * replaces within its `sort` group before it reports the start. A morph also replaces any earlier
 * morph, whatever their groups, and locks skills while it lasts. Bundles are kept and compared by
 * address, so they must outlive their time in the lists.
 */
#include "gui/clientlogic/ClientLogic.h"

#include "Info/StateBundleRules.h"
#include "base/Find.h"
#include "base/Log.h"

#include <algorithm>

namespace Kesk::Vorxen::ClientLogic {

static bool IsMorph(const StateBundleInfo& bundle) {
    return std::ranges::count(bundle.states, Database::Info::StateInfo::MORPH, &StateBundleInfo::State::type) > 0;
}

void Object::StateChange(const StateBundleInfo& bundle, int level) {
    if (IsMorph(bundle)) {
        // The former morph ends first, so its unlocking in Report can't undo the lock that the new
        // one sets. If the bundle that ends is itself the former one, it ends here and the Apply
        // below finds nothing more to do.
        if (const StateBundleInfo* former = std::exchange(morphBundle, nullptr)) Apply(*former, 0);
        if (level > 0) morphBundle = &bundle;
    }
    Apply(bundle, level);
}

void Object::Apply(const StateBundleInfo& bundle, int level) {
    auto& active = groups[bundle.sort];
    auto end = [&](const StateBundleInfo& ended) {
        auto place = std::ranges::find(active, &ended);
        if (place == active.end()) return;
        active.erase(place);
        Report(ended, 0);
    };
    if (level <= 0) return end(bundle);
    for (const StateBundleInfo* replaced : Database::Info::FindReplaced(active, bundle)) end(*replaced);
    active.push_back(&bundle);
    Report(bundle, level);
}

void Object::Report(const StateBundleInfo& bundle, int level) {
    if (IsMorph(bundle)) useSkillLocked = level > 0;
    changed(bundle, level);
}

void Logic::AddObject(uint32_t serial) {
    // A repeated serial starts again with no bundles, and the listener isn't told that the old
    // ones ended.
    if (objects.erase(serial)) Log(Level::Data, L"Logic::AddObject same serial ob ject enable %d", serial);
    objects.emplace(serial, [this, serial](const StateBundleInfo& bundle, int level) {
        if (listener) listener(serial, bundle, level);
    });
}

void Logic::RemoveObject(uint32_t serial) {
    objects.erase(serial);
    if (serial == localPlayerSerial) localPlayerSerial = 0;
}

void Logic::Clear() {
    objects.clear();
    localPlayerSerial = 0;
}

void Logic::StateChange(uint32_t serial, const StateBundleInfo& bundle, int level) {
    if (Object* object = Find(objects, serial)) object->StateChange(bundle, level);
    else Log(Level::Data, L"Logic::StateChange can not found object %d", serial);
}

void Logic::SetLocalPlayerSerial(uint32_t serial) {
    localPlayerSerial = serial;
    // The serial is kept even so: each query looks the object up anew, so AddObject may follow.
    if (!objects.contains(serial)) Log(Level::Data, L"ClientLogic : Do not Crrated LocalPlayer");
}

bool Logic::IsLocalPlayerUseSkillLocked() const {
    if (const Object* player = Find(objects, localPlayerSerial)) return player->IsUseSkillLocked();
    Log(Level::Warning, L"ClientLogic : Do Not Created LocalPlayer Object");
    return false;
}

}
