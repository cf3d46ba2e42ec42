/*
 * Finds the name of an error code by going through the table from its start.
 */
#include "net/protocol/Errors.h"

#include "base/Log.h"

namespace Kesk::Vorxen::Errors {

const wchar_t* ToString(int32_t code) {
    for (const NamedCode& known : Codes)
        if (known.code == code) return known.name;
    Log(Level::Warning, L"Unknown error number : %d", code);
    return L"UnIdentifiedError";
}

}
