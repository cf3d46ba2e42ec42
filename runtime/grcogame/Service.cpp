/*
 * Supplies a service that refuses every request and gives empty events, so callers have an object
 * to call.
 */
#include "runtime/grcogame/Service.h"

namespace Kesk::GrcoGame {

class NoService : public IService {
public:
    bool CallGRFunc(uint32_t, std::string_view, std::string&) override { return false; }
    std::string TakeEvent(int64_t) override { return {}; }
};

std::unique_ptr<IService> CreateService() { return std::make_unique<NoService>(); }

}
