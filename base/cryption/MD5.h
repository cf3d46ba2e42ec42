#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace Kesk::Cryption {

// An MD5 digest, fed piece by piece.
class MD5 {
public:
    MD5();

    // The digest of a text's units, two bytes each.
    explicit MD5(std::wstring_view text);

    void AddData(const void* data, size_t count);
    void EndData();

    // These end the data when that has not happened.
    std::array<uint8_t, 16> GetDigest();
    std::string ToHexString();

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context;
    std::array<uint8_t, 16> digest{};
    bool finalized = false;
};

}

namespace Kesk::StringUtil {

// The same of these bytes.
std::string GetMD5String(std::string_view data);

}
