/*
 * Turns a text into hexadecimal digits under a password and back. Encrypt lays out a buffer of
 * salt, text and tag, fills the salt with random bytes, lets Cipher work on the buffer in place
 * and prints it; Decrypt reads the digits into the same layout and runs Cipher the other way. The
 * salt travels with the text because Cipher derives key and nonce from it again.
 */
#include "base/cryption/Encrypt.h"

#include "base/Exception.h"

#include <fmt/xchar.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

namespace Kesk::Cryption {

static constexpr int SaltSize = 16, TagSize = 16;

// Runs AES-256-GCM in either direction over a salt, the text and its tag, which follow each other. Key and nonce
// belong to this salt alone.
static bool Cipher(bool encrypt, const std::string& key, std::span<uint8_t> sealed) {
    constexpr int Rounds = 20'000, KeySize = 32, NonceSize = 12;
    // Needs at least 32 bytes: with an empty text, the tag starts right behind the salt.
    uint8_t* text = &sealed[SaltSize];
    uint8_t* tag = &sealed[sealed.size() - TagSize];
    uint8_t secret[KeySize + NonceSize];
    int length = 0;
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> owner(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* context = owner.get();
    // The steps stop at the first failure, and their order matters: decryption must know the
    // expected tag before the final step compares it, while encryption has a tag to fetch only
    // after that step.
    return PKCS5_PBKDF2_HMAC(
               key.data(), int(key.size()), sealed.data(), SaltSize, Rounds, EVP_sha512(), sizeof secret, secret) &&
           EVP_CipherInit_ex(context, EVP_aes_256_gcm(), nullptr, secret, secret + KeySize, encrypt) &&
           (encrypt || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_AEAD_SET_TAG, TagSize, tag)) &&
           EVP_CipherUpdate(context, text, &length, text, int(tag - text)) &&
           EVP_CipherFinal_ex(context, tag, &length) &&
           (!encrypt || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_AEAD_GET_TAG, TagSize, tag));
}

std::wstring Encrypt(const std::string& text, const std::string& key) {
    if (key.empty()) {
        Log(Level::Warning, L"no key to encrypt with");
        return {};
    }
    // A text of 5 bytes takes 16 + 5 + 16 = 37 bytes, hence 74 digits.
    std::vector<uint8_t> sealed(SaltSize + text.size() + TagSize);
    std::ranges::copy(text, sealed.begin() + SaltSize);
    if (RAND_bytes(sealed.data(), SaltSize) != 1 || !Cipher(true, key, sealed)) throw Fail(L"encryption failed");
    return fmt::format(L"{:02x}", fmt::join(sealed, L""));
}

std::string Decrypt(const std::wstring& text, const std::string& key) {
    std::vector<uint8_t> sealed(text.size() / 2);
    size_t size = 0;
    std::string digits = StringUtil::ToNarrow(text);
    // The length is tested first, since Cipher indexes salt and tag without checking.
    if (sealed.size() < SaltSize + TagSize ||
        !OPENSSL_hexstr2buf_ex(sealed.data(), sealed.size(), &size, digits.c_str(), '\0') ||
        !Cipher(false, key, sealed))
        throw Fail(L"the text was not encrypted with this key");
    return {sealed.begin() + SaltSize, sealed.end() - TagSize};
}

}
