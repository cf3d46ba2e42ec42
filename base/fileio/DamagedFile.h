#pragma once

#include "base/Exception.h"

namespace Kesk::FileIO {

// A file is there but can't be used; the text names it. Where nobody can do without the file, the player is told.
struct DamagedFileException : Exception {
    using Exception::Exception;
};

}
