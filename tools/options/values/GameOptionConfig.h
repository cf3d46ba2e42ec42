#pragma once

#include "tools/options/values/IDynamicOptionSource.h"
#include "tools/options/values/XmlHandler.h"

namespace Kesk::Options {

// The player's values over the shipped ones. His own keep only what differs, unless that is forced.
class GameOptionConfig : public IDynamicOptionSource {
public:
    State GetState(const std::wstring& key) const override;
    std::wstring GetValue(const std::wstring& key, bool fromDefault) const override;
    void SetValue(const std::wstring& key, const std::wstring& value, bool force) override;

    XmlHandler user, defaults;
};

}
