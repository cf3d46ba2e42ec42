/*
 * Owns the wrappers with their names and switches, and calls a given member function on each one
 * that is enabled. About first looks up an object by its serial and does nothing if the scene
 * doesn't have it.
 */
#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

class WrapperManager {
public:
    explicit WrapperManager(Scene& scene);

    // Tells all that are switched on, in their order.
    void Each(auto operation, auto&&... arguments) {
        // The arguments aren't forwarded, since the first wrapper could then move them away from
        // the next.
        for (Entry& entry : wrappers)
            if (entry.enabled) (*entry.wrapper.*operation)(arguments...);
    }

    // The same about an object, if it is there.
    void About(uint32_t serial, auto operation, const auto&... arguments) {
        if (Object* object = scene.Find(serial)) Each(operation, *object, arguments...);
    }

    void Add(Object& object);
    void Remove(Object& object);
    void SetLocalPlayer(uint32_t serial);
    void SetEnable(std::wstring_view name, bool on);

private:
    struct Entry {
        std::wstring_view name;
        std::unique_ptr<IWrapper> wrapper;
        bool enabled = true;
    };

    template <class T> void Append(std::wstring_view name) { wrappers.push_back({name, std::make_unique<T>(scene)}); }

    Scene& scene;
    std::vector<Entry> wrappers;
};

}
