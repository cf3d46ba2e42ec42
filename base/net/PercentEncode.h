#pragma once

#include "base/StringUtil.h"

namespace Kesk::Net::Http {

// A value for the query of an address, in the active code page.
inline std::string PercentEncode(const std::wstring& value) {
    std::string encoded;
    for (uint8_t byte : StringUtil::ToNarrow(value)) {
        bool isPlain = (byte < 128 && std::isalnum(byte)) || std::string_view("-._~").find(byte) != encoded.npos;
        encoded += isPlain ? std::string(1, byte) : Format("%%%02X", byte);
    }
    return encoded;
}

}
