#pragma once

#include <string>

namespace Kesk::Cryption {

// The text in hexadecimal digits that only the key opens, different each time and safe in an address.
// Without a key there is nothing to send: the result is empty.
std::wstring Encrypt(const std::string& text, const std::string& key);

// Throws when the text was not encrypted with this key or was changed since.
std::string Decrypt(const std::wstring& text, const std::string& key);

}
