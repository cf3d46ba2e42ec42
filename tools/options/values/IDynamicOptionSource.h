/*
 * Lets option pages read and write text values by key without knowing the store behind them; Save
 * and Load do nothing unless a store overrides them.
 */
#pragma once

#include <string>

namespace Kesk::Options {

// Where a page of described options has its values.
class IDynamicOptionSource {
public:
    enum State { Unknown, Default, User };

    virtual ~IDynamicOptionSource() = default;
    virtual State GetState(const std::wstring& key) const = 0;
    virtual std::wstring GetValue(const std::wstring& key, bool fromDefault) const = 0;
    virtual void SetValue(const std::wstring& key, const std::wstring& value, bool force) = 0;
    virtual void Save() {}
    virtual void Load() {}
};

}
