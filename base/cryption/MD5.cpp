/*
 * Computes MD5 digests with OpenSSL's EVP functions. Data is added piece by piece until EndData
 * stores the digest and closes the object to more data; reading the digest ends the data by
 * itself, and later reads return the stored bytes.
 */
#include "base/cryption/MD5.h"

#include "base/Exception.h"

#include <fmt/format.h>
#include <openssl/evp.h>

namespace Kesk::Cryption {

MD5::MD5() : context(EVP_MD_CTX_new(), EVP_MD_CTX_free) { EVP_DigestInit_ex(context.get(), EVP_md5(), nullptr); }

MD5::MD5(std::wstring_view text) : MD5() {
    // Here wchar_t has four bytes, so the units are narrowed first: a text of 3 units feeds 6
    // bytes.
    std::u16string units(text.begin(), text.end());
    AddData(units.data(), units.size() * sizeof(char16_t));
    EndData();
}

void MD5::AddData(const void* data, size_t count) {
    if (finalized) throw Fail(L"can't AddData the finalized digest");
    EVP_DigestUpdate(context.get(), data, count);
}

void MD5::EndData() {
    if (finalized) return Log(Level::Warning, L"digest was already finalied");
    EVP_DigestFinal_ex(context.get(), digest.data(), nullptr);
    finalized = true;
}

std::array<uint8_t, 16> MD5::GetDigest() {
    if (!finalized) EndData();
    return digest;
}

std::string MD5::ToHexString() { return fmt::format("{:02x}", fmt::join(GetDigest(), "")); }

}

namespace Kesk::StringUtil {

std::string GetMD5String(std::string_view data) {
    Cryption::MD5 digest;
    digest.AddData(data.data(), data.size());
    return digest.ToHexString();
}

}
