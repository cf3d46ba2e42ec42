#pragma once

#include "base/Exception.h"
#include "base/com_ptr.h"

#include <cstdint>
#include <string>

namespace Kesk::Resource {

// The base of everything that a Cache hands out.
class CachedResource : public ReferenceCounted {
public:
    // Lives as long as the resource and tells its cache of the end; a resource belongs to one cache.
    void SetBeacon(com_ptr<IReferenceCounted> beacon) {
        if (this->beacon) throw Fail(L"Resource is already assigned to resource manager");
        this->beacon = std::move(beacon);
    }

    // In bytes.
    virtual uint32_t GetSize() const { return 0; }
    virtual std::wstring GetDescription() const { return {}; }

private:
    com_ptr<IReferenceCounted> beacon;
};

}
