/*
 * Maps the name of a layer type to the function that makes such layers; a type must be registered
 * before Create is asked for it.
 */
#include "Framework/LayerFactory.h"

#include "base/Exception.h"
#include "base/Find.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::Framework {

LayerFactory& LayerFactory::Instance() { return Loki::SingletonHolder<LayerFactory>::Instance(); }

void LayerFactory::Register(const std::wstring& type, Creator creator) {
    Log(Level::Trace, L"registering %s type", type);
    // Registering a type twice keeps the later creator.
    creators[type] = std::move(creator);
}

std::unique_ptr<ILayer> LayerFactory::Create(const std::wstring& type, const std::wstring& name) const {
    const Creator* creator = Find(creators, type);
    if (!creator) throw Fail(L"the type %s is unknown", type);
    Log(Level::Trace, L"creating new layer, name=%s", name);
    return (*creator)(name);
}

}
