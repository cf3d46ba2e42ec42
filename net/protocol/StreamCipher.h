#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace Kesk::Net {

// Replaces each byte depending on a counter that starts at the key and runs on from frame to frame. Both ends of a
// stage connection must agree on its numbers.
class StreamCipher {
public:
    explicit StreamCipher(bool encrypt, uint32_t key = 0) : encrypt(encrypt), key(key) {}

    void SetKey(uint32_t newKey) { key = newKey; }

    void Transform(std::span<std::byte> data) {
        for (std::byte& unit : data) {
            auto row = uint8_t(key + Mix(key >> 8) + Mix(key >> 16) + Mix(key >> 24) + 0x3D);
            auto value = uint8_t(unit);
            unit = std::byte(encrypt ? uint8_t(Mix(row) + Mix(value)) ^ 0xA6 : Unmix((value ^ 0xA6) - Mix(row)));
            ++key;
        }
    }

private:
    static constexpr uint8_t Mix(uint32_t value) { return uint8_t(value * 29) ^ 0x5B; }
    static constexpr uint8_t Unmix(uint8_t value) { return (value ^ 0x5B) * 53; } // 29 * 53 % 256 == 1

    const bool encrypt;
    uint32_t key;
};

}
