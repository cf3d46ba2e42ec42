#pragma once

#include "Framework/ILayer.h"

#include <functional>
#include <map>
#include <memory>

namespace Kesk::Vorxen::Framework {

// Makes layers by the name of their type.
class LayerFactory {
public:
    using Creator = std::function<std::unique_ptr<ILayer>(const std::wstring& name)>;

    static LayerFactory& Instance();

    void Register(const std::wstring& type, Creator creator);

    // Throws when nobody registered the type.
    std::unique_ptr<ILayer> Create(const std::wstring& type, const std::wstring& name) const;

private:
    std::map<std::wstring, Creator> creators;
};

}
